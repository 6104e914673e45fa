#pragma once

#include <gmock/gmock.h>

#include <initializer_list>

#include "client/app/siege_player.h"
#include "client/battle/runner/game_controller.h"
#include "tests/client/menus/game_user.h"

namespace game {

/// A player with the testers' menu.
class Tester : public GameUser {
 public:
  explicit Tester(OnlineGame& game, Draws drawing = Draws::Never) : GameUser(game, {.Drawing = drawing}) {
    ReachMenu();
    game.Server.Game().EditAccount(Data().PlayerID(), [](server::Account& account) {
      TakeDailyReward(account);
      account.add_tags("debug");
    });
    Relaunch();
    Client.Use()->Global<GameControllerOptions>().HasThread = false;
    ReachMenu();
  }
  ~Tester() override {
    EXPECT_THAT(Client.Use().TakeErrors(), testing::IsEmpty());
    Client.Quit();
  }

  void BeginSiege() {
    Tap("MainMenu/Campaign");
    SiegePlayer(*Client.Use(), Player()).WaitForCards();
  }
  void FinishSiege() { SiegePlayer(*Client.Use(), Player()).PlayToTheEnd(); }

  void ToggleMenu() { Player().PressKey(Key::BackQuote); }
  /// By the names that their buttons have at first.
  void Press(std::initializer_list<const char*> names) {
    ToggleMenu();
    for (const char* name : names) Tap(OnScreen::Text(name));
    ToggleMenu();
  }
};

}  // namespace game
