#pragma once

#include <string>

#include "engine/localization/translations.h"
#include "server/alliances.h"
#include "server/inventory.h"
#include "tests/client/menus/game_user.h"
#include "tests/server/test_client.h"

namespace game {

/// Somebody on the main menu who has reached alliances.
class Fighter : public GameUser {
 public:
  explicit Fighter(OnlineGame& game, const std::string& name = "Ashkeeper") : GameUser(game) {
    ReachMenu();
    Edit([&](server::Account& account) {
      account.set_name(name);
      account.add_progress()->set_siegeswon(1000);
      account.mutable_wallet()->set_soft_currency(1000);
      TakeDailyReward(account);
    });
  }

  std::string Id() { return Data().PlayerID(); }
  int32_t Gold() { return Account().wallet().soft_currency(); }
};

/// An alliance that nobody has made on a screen.
class Guild {
 public:
  explicit Guild(OnlineGame& game, const std::string& name = "Keepers of the Ford",
                 const std::function<void(dtos::alliance::AllianceCreate&)>& edit = {})
      : game_(game) {
    dtos::alliance::AllianceCreate wish;
    wish.set_name(name);
    wish.set_description(
        "We hold the river and help each other. Ask before you attack the Black Keep, and bring leapers.");
    wish.set_open(true);
    wish.set_location("EU");
    wish.set_badge("tower");
    if (edit) edit(wish);
    Id = OnServer().Create(wish);
  }

  server::Alliances OnServer() { return {game_.Server.Disk(), game_.Server.Now()}; }
  void Add(const std::string& playerId, AllianceMemberRole role) { OnServer().AddMember(Id, playerId, role); }

  std::string Id;

 private:
  OnlineGame& game_;
};

/// Somebody who isn't online. Returns the id.
inline std::string AddStranger(OnlineGame& game, const std::string& name, int32_t rating) {
  server::TestClient client([&](const auto& isDone) { return game.RunUntil(isDone); });
  client.Connect(game.Server.Connect());
  client.LogIn("Stranger");
  game.Server.Game().EditAccount(client.PlayerId, [&](server::Account& account) {
    account.set_name(name);
    account.set_rating(rating);
  });
  return client.PlayerId;
}

}  // namespace game
