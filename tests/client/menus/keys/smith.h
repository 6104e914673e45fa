#pragma once

#include <string>
#include <utility>
#include <vector>

#include "tests/client/menus/game_user.h"

namespace game {

/// Somebody on the main menu who has keys, or is about to get some.
class Smith : public GameUser {
 public:
  explicit Smith(OnlineGame& game, ClientAppOptions options = {}) : GameUser(game, std::move(options)), game_(game) {
    ReachMenu();
  }

  /// The player has won two campaigns, and got today's reward.
  static void Advance(server::Account& account) {
    for (const auto& [campaign, won] : {std::pair(0, 2), {1, 4}}) {
      server::DifficultyProgress* progress = account.add_progress();
      progress->set_campaign(campaign);
      progress->set_siegeswon(won);
    }
    TakeDailyReward(account);
  }
  static void FillForges(server::Account& account, dtos::inventory::ForgeType type, std::vector<std::string> keys) {
    for (server::Forge& forge : *account.mutable_forges()) {
      if (forge.type() != type || keys.empty()) continue;
      forge.set_keyid(keys.front());
      keys.erase(keys.begin());
    }
  }

  void OpenKeyMaker() {
    Tap("MainMenu/Keys");
    Player().WaitFor("Forges");
  }
  /// Lets hours go by. The client loses its connection meanwhile, and connects again.
  void Sleep(double seconds) {
    game_.Step(seconds);
    game_.RunFor(NetworkConnection::RECONNECT_WAIT_TIME + 1);
  }
  /// Taps from one reward to the next until that is there.
  void RevealUntil(const OnScreen& thing) {
    Player().WaitFor("reveal/Screen");
    for (int taps = 0; taps < 60 && !Player().Sees(thing); ++taps) {
      Player().Tap(Vector2(640, 700));
      Player().Wait(0.5);
    }
    Player().WaitFor(thing);
  }
  /// Of all units together.
  int CountCopies() {
    const server::Account account = Account();
    int count = 0;
    for (const dtos::inventory::Unit& unit : account.units()) count += unit.xp();
    return count;
  }
  int32_t Gems() { return Account().wallet().hard_currency(); }

 private:
  OnlineGame& game_;
};

}  // namespace game
