#pragma once

#include <gmock/gmock.h>

#include <algorithm>
#include <array>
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
#include "tests/client/menus/game_user.h"

namespace game {

/// Somebody in the main menu who is about to play matches.
class Contender : public GameUser {
 public:
  explicit Contender(OnlineGame& game, Draws drawing = Draws::Never, ScriptedPlayer::Step step = {},
                     PixelSize size = {1280, 720})
      : Contender(game, {.Size = size, .Drawing = drawing}, std::move(step)) {}
  Contender(OnlineGame& game, ClientAppOptions options, ScriptedPlayer::Step step = {})
      : GameUser(game, std::move(options), std::move(step)), Application(*Client.Use()), Siege(Application, Player()) {
    Application.Global<GameControllerOptions>().HasThread = false;
    ScriptedPlayer beginner = PlayerOf(game, Client);  // the owner of `step` isn't complete yet
    WaitForMainMenu(beginner);
    Id = Data().PlayerID();
    game.Server.Game().EditAccount(Id, TakeDailyReward);
  }

  ~Contender() override {
    if (!Client.IsRunning()) return;
    // Matchmaking logs every broken link as an error, and after a stall two lists of players can come in one frame.
    using testing::StartsWith;
    EXPECT_THAT(Client.Use().TakeErrors(),
                testing::Each(testing::AnyOf(StartsWith("[PvPMatchmake]"), StartsWith("[PvPMatchSyncFlowBehavior]"))));
    Client.Quit();  // while the subscribers of its match exist
  }

  static void AddWins(server::Account& account, int32_t campaign, int32_t difficulty, int32_t won, int32_t next = 0) {
    server::DifficultyProgress* progress = account.add_progress();
    progress->set_campaign(campaign);
    progress->set_difficulty(difficulty);
    progress->set_siegeswon(won);
    progress->set_nextsiege(next);
  }
  void UnlockVersus() {
    ShowSeasonsFrom(std::numeric_limits<int32_t>::max());  // otherwise the arena first introduces the season
    Edit([](server::Account& account) {
      AddWins(account, 0, 0, 2);
      account.set_rating(RATING);
    });
  }

  /// Earlier ones count as introduced.
  void ShowSeasonsFrom(int32_t number) {
    Data().Data().Stored().set_newestseasonshown(number - 1);
    Data().SaveLocalPlayerData();
  }

  FlowLayer& MainLayer() const {
    for (const SceneObject* root : Application.GetScene().Roots()) {
      if (const auto starter = root->GetComponent<FlowStarter>()) return *starter->Runtime()->Layers().back();
    }
    throw std::logic_error("[Contender] No flow is running");
  }
  bool IsAt(std::string_view node) const { return MainLayer().FindNode(node); }
  void WaitUntilAt(const std::string& node, double limit = 60) {
    Player().WaitUntil(
        "the flow is at " + node, [&] { return IsAt(node); }, limit);
  }
  Ref<GameFacade> Match() const { return MainLayer().GetDataChannel()->Get(GAME); }

  /// Goes to the arena, if the player isn't there.
  void OpenArena() {
    if (!IsAt("Arena")) Tap("MainMenu/Versus", 90);
    Player().WaitUntilUsable("Arenas");
  }
  void SearchMatch() {
    OpenArena();
    Tap("Details/Play");
    WaitUntilAt("Search", 2);
  }
  void GiveUp() {
    Player().PressBack();
    Tap("Body/Forfeit");
  }
  void WaitForRewards(double limit = 30) {
    Player().WaitFor("Result/Hint", limit);
    Player().Wait(2);
  }
  /// Taps through whatever follows a match, up to the menu or a map.
  void LeaveResult() {
    for (int taps = 0; taps < 300 && !IsBackFromBattle(); ++taps) {
      if (IsAt("KeyMaker")) {
        Player().PressBack();
      } else {
        // The first unit of a house opens a popup.
        Player().Sees("Frame/Close") ? Player().Tap("Frame/Close") : Player().Tap(Vector2(640, 30));
      }
      Player().Wait(0.5);
    }
  }
  void ReturnToMenu() {
    LeaveResult();
    for (int tries = 0; tries < 20 && !IsAt("MainMenu"); ++tries) {
      Player().PressBack();
      Player().Wait(0.5);
    }
    Player().WaitUntilUsable("MainMenu/Versus", 90);
  }
  bool IsBackFromBattle() const {
    return std::ranges::any_of(
        std::array{"MainMenu", "Arena", "Campaigns", "CampaignMap", "EventCampaigns", "EventMap"},
        [this](const char* node) { return IsAt(node); });
  }

  static constexpr int32_t RATING = 200;

  App& Application;
  SiegePlayer Siege;
  std::string Id;
};

}  // namespace game
