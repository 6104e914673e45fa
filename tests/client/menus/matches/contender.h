#pragma once

#include <gmock/gmock.h>

#include <optional>
#include <string>
#include <vector>

#include "client/app/siege_player.h"
#include "client/battle/runner/game_controller.h"
#include "client/battle/runner/game_facade.h"
#include "client/flow/flow_layer.h"
#include "client/player/data/player_data_service.h"
#include "client/player/leagues/league_service.h"
#include "simulation/match/game_model.h"
#include "tests/client/menus/launched_game.h"

namespace game {

/// A whole client in its main menu, and the person who plays it.
class Contender : public Object {
 public:
  /// `step` must step the game.
  Contender(OnlineGame& game, ScriptedPlayer::Step step, Draws drawing = Draws::Never)
      : Client(game.AddClient(WithBootScene({.Drawing = drawing}))),
        Application(*Client.Use()),
        Player(Application, std::move(step)),
        Siege(Application, Player),
        game_(game) {
    Application.Global<GameControllerOptions>().HasThread = false;
    Player.SetFrameTime(OnlineGame::STEP);
    PlayerOf(game, Client).WaitFor("MainMenu", 30);
    PlayerOf(game, Client).WaitUntilGone("Splash");
    Id = Client.Get<PlayerDataService>().PlayerID();
  }
  explicit Contender(OnlineGame& game, Draws drawing = Draws::Never)
      : Contender(
            game, [&game](double seconds) { game.Step(seconds); }, drawing) {}

  ~Contender() override {
    if (!Client.IsRunning()) return;
    // Matchmaking logs every broken link as an error, and after a stall two lists of players can come in one frame.
    using testing::StartsWith;
    EXPECT_THAT(Client.Use().TakeErrors(),
                testing::Each(testing::AnyOf(StartsWith("[PvPMatchmake]"), StartsWith("[PvPMatchSyncFlowBehavior]"))));
    Client.Quit();  // while the subscribers of its match exist
  }

  server::Account Account() const { return game_.Server.GetAccount(Id); }

  /// Changes the account, and lets the client log in again to hear of it.
  void Edit(const std::function<void(server::Account&)>& edit) {
    game_.Server.Game().EditAccount(Id, edit);
    Client.CutLinks();
    game_.RunFor(NetworkConnection::RECONNECT_WAIT_TIME + 1);
  }
  static void AddWins(server::Account& account, int32_t campaign, int32_t difficulty, int32_t won, int32_t next = 0) {
    server::DifficultyProgress* progress = account.add_progress();
    progress->set_campaign(campaign);
    progress->set_difficulty(difficulty);
    progress->set_siegeswon(won);
    progress->set_nextsiege(next);
  }
  void UnlockVersus() {
    Edit([](server::Account& account) {
      AddWins(account, 0, 0, 2);
      account.set_rating(RATING);
    });
  }

  FlowLayer& MainLayer() const {
    for (const SceneObject* root : Application.GetScene().Roots()) {
      if (const auto starter = root->GetComponent<FlowStarter>()) return *starter->Runtime()->Layers().back();
    }
    throw std::logic_error("[Contender] No flow is running");
  }
  bool IsAt(std::string_view node) const { return MainLayer().FindNode(node); }
  void WaitUntilAt(const std::string& node, double limit = 60) {
    Player.WaitUntil(
        "the flow is at " + node, [&] { return IsAt(node); }, limit);
  }
  Ref<GameFacade> Match() const { return MainLayer().GetDataChannel()->Get(GAME); }

  void Tap(const OnScreen& thing, double limit = ScriptedPlayer::DEFAULT_LIMIT) {
    Player.WaitUntilUsable(thing, limit);
    Player.Tap(thing);
  }
  void GiveUp() {
    Player.PressBack();
    Tap("Body/Forfeit");
  }
  void WaitForRewards(double limit = 30) {
    Player.WaitFor("Result/Hint", limit);
    Player.Wait(2);
  }
  /// Taps through whatever follows a match.
  void ReturnToMenu() {
    for (int taps = 0; taps < 300 && !IsAt("MainMenu"); ++taps) {
      Player.Tap(Vector2(640, 30));
      Player.Wait(0.5);
    }
    Player.WaitUntilUsable("MainMenu/Versus", 90);
  }
  void TakePicture(const std::string& name) { Client.Use().TakePicture(name); }

  static constexpr int32_t RATING = 200;

  OnlineClient& Client;
  App& Application;
  ScriptedPlayer Player;
  SiegePlayer Siege;
  std::string Id;

 private:
  OnlineGame& game_;
};

}  // namespace game
