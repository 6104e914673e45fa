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
#include "client/player/tutorial/tutorial_service.h"
#include "engine/scene/scene_graph.h"
#include "engine/text/label.h"
#include "schemas/match_validation.pb.h"
#include "tests/client/menus/game_user.h"

namespace game {

/// A new player who has started the game and waits in the main menu. Battles begin without lessons.
class PlayedSiege : public Object {
 public:
  explicit PlayedSiege(ClientAppOptions options = {.Drawing = Draws::Never}, AssetFiles assets = {})
      : Client(Online.AddClient(WithBootScene(std::move(options)), assets)),
        Player(PlayerOf(Online, Client)),
        Siege(*Client.Use(), Player) {
    Client.Use()->Global<GameControllerOptions>().HasThread = false;
    WaitForMainMenu(Player);
    Client.Get<TutorialService>().TutorialsActive = false;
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

  void Load(const std::string& battle = "start_1") {
    Layer->GetDataChannel()->Set(ZOZIZ_DATA_ID, battle);
    Layer->GetDataChannel()->Set(MATCH_ID, 7);
    Layer->GetEventChannel()->SendEvent("PlaySiege");
  }

  /// Until the cards can be played.
  void Enter(const std::string& battle = "start_1") {
    Load(battle);
    Siege.WaitForCards();
    Game().View().CommandReceived.Subscribe(this, [this](const GameCommand& command) { Commands.push_back(command); });
  }

  /// Starts the match with a card that is taken back.
  void Start() {
    Hold("raiders", Siege.ZonePoint());
    Player.MoveTo(CardPoint("raiders"));
    Player.Release();
    Commands.clear();
  }

  /// Gives one of the other armies some units of the first, and tells the server and the client.
  void FillArmy(int index, const std::string& name, const std::vector<int>& keptSlots) {
    dtos::inventory::Armies armies;
    Online.Server.Game().EditAccount(Client.Get<PlayerDataService>().PlayerID(), [&](server::Account& account) {
      dtos::inventory::Army& army = *account.mutable_armies(index);
      *army.mutable_slots() = account.armies(0).slots();
      army.set_name(name);
      for (int i = 0; i < army.slots_size(); ++i) {
        if (std::ranges::count(keptSlots, i) == 0) army.mutable_slots(i)->clear_unitid();
      }
      *armies.mutable_armies() = account.armies();
    });
    Client.Get<PlayerDataService>().Data().UpdateArmies(armies);
  }

  /// Lets the server accept a record of "embers_3".
  void UnlockFirstDuel() {
    Online.Server.Game().EditAccount(Client.Get<PlayerDataService>().PlayerID(), [](server::Account& account) {
      for (const int32_t campaign : {0, 1}) {
        server::DifficultyProgress* progress = account.add_progress();
        progress->set_campaign(campaign);
        progress->set_siegeswon(2);
        progress->set_nextsiege(2);
      }
    });
  }

  /// Adds the notices of a ranked match to the HUD. The main connection stands in for the relay.
  void ShowNotices() {
    const Ref<SceneObject> ranked = App::Current().GetAssets().Load<SceneObject>("battle/hud/ranked_hud.yaml");
    const auto channel = std::make_shared<DataChannel>();
    channel->Set(PVP_CONNECTION, &ServerConnection());
    Instantiate(*ranked->FindDescendant("Notices"), Hud().Owner().FindChild("Messages").Get())
        ->GetComponent<IDataInteractor>()
        ->RegisterDataChannel(channel);
    Online.Step();
  }

  std::string TextOf(const OnScreen& thing) const { return Player.Find(thing)->GetComponent<Label>()->Text(); }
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
    return Online.RunUntil([this] { return verdict_.has_value(); }) && verdict_->clientandserverresultsequal();
  }

 private:
  std::optional<dtos::validation::GameValidated> verdict_;
};

}  // namespace game
