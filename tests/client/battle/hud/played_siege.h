#pragma once

#include <string>
#include <vector>

#include "client/app/siege_player.h"
#include "client/battle/hud/cards/hud_army_displayer.h"
#include "client/battle/hud/cards/hud_command_sender.h"
#include "client/battle/hud/cards/stack_decorator.h"
#include "client/battle/runner/game_controller.h"
#include "client/battle/runner/game_facade.h"
#include "client/battle/steps/battle_data_keys.h"
#include "client/battle/steps/game_flow_behaviour.h"
#include "client/battle/view/game_view.h"
#include "client/flow/flow_starter.h"
#include "client/player/data/player_data_service.h"
#include "engine/scene/scene_graph.h"
#include "schemas/match_validation.pb.h"
#include "tests/client/menus/launched_game.h"

namespace game {

/// A new player who has started the game and waits in the main menu.
class PlayedSiege : public Object {
 public:
  explicit PlayedSiege(ClientAppOptions options = {.Drawing = Draws::Never})
      : Client(Online.AddClient(WithBootScene(std::move(options)))),
        Player(PlayerOf(Online, Client)),
        Siege(*Client.Use(), Player) {
    Client.Use()->Global<GameControllerOptions>().HasThread = false;
    WaitForMainMenu(Player);
    Layer = CurrentScene().FindComponents<FlowStarter>().at(0)->Runtime()->Layers().front().get();
    Layer->GetEventChannel()->EventFired.Subscribe(this, [this](const std::string& name, const EventData& data) {
      Events.push_back(name);
      if (name.starts_with("Game-Ended")) Outcome = data;
    });
    ServerConnection().Subscribe(msgtypes::GameValidated, this,
                                 [this](const dtos::validation::GameValidated& verdict) { verdict_ = verdict; });
  }
  ~PlayedSiege() override { Client.Quit(); }  // while the subscribers of its match exist

  OnlineGame Online;
  OnlineClient& Client;
  ScriptedPlayer Player;
  SiegePlayer Siege;
  Ref<FlowLayer> Layer;
  std::vector<std::string> Events;
  EventData Outcome;
  std::vector<GameCommand> Commands;

  void Load(const std::string& battle = "start_1", const std::string& event = "PlaySiege") {
    Layer->GetDataChannel()->Set(ZOZIZ_DATA_ID, battle);
    Layer->GetDataChannel()->Set(MATCH_ID, 7);
    Layer->GetEventChannel()->SendEvent(event);
  }

  /// Until the cards can be played.
  void Enter(const std::string& battle = "start_1", const std::string& event = "PlaySiege") {
    Load(battle, event);
    Siege.WaitForCards();
    Game().View().CommandReceived.Subscribe(this, [this](const GameCommand& command) { Commands.push_back(command); });
  }

  HudCommandSender& Hud() const { return *Siege.Hud(); }
  GameFacade& Game() const { return *Hud().Game(); }
  Ref<SceneObject> Card(const std::string& id) const { return Hud().GetComponent<HudArmyDisplayer>()->GetCard(id); }
  Vector2 CardPoint(const std::string& id) const { return Card(id)->GetTransform().Position(); }
  int CardsLeft(const std::string& id) const {
    return Card(id) ? Card(id)->GetComponent<StackDecorator>()->CardCount() : 0;
  }

  void Deploy(const std::string& id, float across = 0) { Player.Drag(CardPoint(id), Siege.ZonePoint(across)); }
  /// Drags the card onto the field, and keeps the finger down.
  void Hold(const std::string& id, Vector2 over, int finger = 0) {
    Player.Press(CardPoint(id), finger);
    Player.MoveTo(over, 0.2, finger);
  }
  void WaitForRecharge() {
    Player.WaitUntil(
        "the cards are ready", [this] { return !Hud().IsRecharging(); }, 15);
  }

  /// The commands of the cards since the last call: P for one or more previews in a row, C for a cancel, and D for a
  /// deployment.
  std::string TakeCommands() {
    std::string letters;
    for (const GameCommand& command : std::exchange(Commands, {})) {
      if (std::holds_alternative<core::PreviewDeployCommand>(command) && !letters.ends_with('P')) letters += 'P';
      if (std::holds_alternative<core::CancelPreviewCommand>(command)) letters += 'C';
      if (std::holds_alternative<core::DeployCommand>(command)) letters += 'D';
    }
    return letters;
  }

  /// Whether the server comes to the same result as the client.
  bool IsConfirmed() {
    Player.WaitUntil("the match has ended", [this] { return Outcome != nullptr; });
    if (!Online.RunUntil([this] { return verdict_.has_value(); }, 8)) {
      dtos::validation::ValidateGame request;
      request.set_player(Client.Get<PlayerDataService>().PlayerID());
      *request.mutable_match() = *Outcome->Get(GameFlowBehaviour::RECORD_EVENT_DATA);
      *request.mutable_clientresult() = *Outcome->Get(GameFlowBehaviour::RESULT_EVENT_DATA);
      ServerConnection().SendMsg(msgtypes::ValidateGame, request);
    }
    return Online.RunUntil([this] { return verdict_.has_value(); }) && verdict_->clientandserverresultsequal();
  }

 private:
  std::optional<dtos::validation::GameValidated> verdict_;
};

}  // namespace game
