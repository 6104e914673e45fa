#include <gmock/gmock.h>

#include "client/player/alliances/alliance_service.h"
#include "engine/localization/translations.h"
#include "server/alliances.h"
#include "server/inventory.h"
#include "tests/client/menus/game_user.h"
#include "tests/server/test_client.h"

namespace game {
namespace {

/// Somebody who has reached alliances.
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
};

/// Alliances that exist without anybody having made them on a screen.
class Guild {
 public:
  explicit Guild(OnlineGame& game, const std::string& name = "Keepers of the Ford") : game_(game) {
    dtos::alliance::AllianceCreate wish;
    wish.set_name(name);
    wish.set_description(
        "We hold the river and help each other. Ask before you attack the Black Keep, and bring leapers.");
    wish.set_open(true);
    wish.set_minelo(0);
    wish.set_location("EU");
    wish.set_badge("tower");
    Id = OnServer().Create(wish);
  }

  server::Alliances OnServer() { return {game_.Server.Disk(), game_.Server.Now()}; }
  void Add(const std::string& playerId, AllianceMemberRole role) { OnServer().AddMember(Id, playerId, role); }
  std::string AddStranger(const std::string& name, AllianceMemberRole role, int32_t rating) {
    server::TestClient client([this](const auto& isDone) { return game_.RunUntil(isDone); });
    client.Connect(game_.Server.Connect());
    client.LogIn("Stranger");
    game_.Server.Game().EditAccount(client.PlayerId, [&](server::Account& account) {
      account.set_name(name);
      account.set_rating(rating);
    });
    Add(client.PlayerId, role);
    return client.PlayerId;
  }
  void Say(const std::string& playerId, const std::string& line) {
    dtos::alliancemessaging::CommsFeedMsg entry;
    entry.set_playerid(playerId);
    entry.mutable_chatdata()->set_msg(line);
    OnServer().AddToFeed(Id, &entry);
  }
  void Report(const std::string& playerId, dtos::alliancemessaging::CommsFeedMsgType type) {
    dtos::alliancemessaging::CommsFeedMsg entry;
    entry.set_playerid(playerId);
    entry.set_type(type);
    OnServer().AddToFeed(Id, &entry);
  }

  std::string Id;

 private:
  OnlineGame& game_;
};

void InGerman(GameUser& user, const std::string& picture) {
  Translations& translations = user.Client.Use()->GetTranslations();
  const std::string before = translations.CurrentLanguage().Name;
  translations.SetCurrentLanguage("German");
  user.TakePicture(picture + "_german");
  translations.SetCurrentLanguage(before);
}

TEST(AllianceScreens, ShowASmallAndAFullAlliance) {
  OnlineGame game;
  Fighter player(game);
  Guild guild(game);
  guild.Add(player.Id(), dtos::alliance::LEADER);
  player.Edit([](auto&) {});
  player.Client.Use();
  player.Player().SavePicture("/tmp/menu.png");
  (*player.Client.Use()).Flow().Layers()[0]->GetEventChannel()->SendEvent("ShowAlliances");
  player.Expect("KEEPERS OF THE FORD");
  player.TakePicture("alliance_home_alone");

  const char* const names[] = {"Wilhelmina the Tall",  "WWWWWWWWWWWWWWWWWWWW",           "<b>Iron</b> {PLAYER}",
                               "كتيبة الصحراء الكبرى", "龍の騎士団の団長である私は強い", "Copper Owl"};
  std::vector<std::string> others;
  for (int i = 1; i < 30; ++i) {
    const auto role = i < 3 ? dtos::alliance::CO_LEADER : i < 8 ? dtos::alliance::ELDER : dtos::alliance::MEMBER;
    others.push_back(guild.AddStranger(names[i % 6], role, 1700 - 37 * i));
  }
  guild.Report(others[1], dtos::alliancemessaging::JOIN_ALLIANCE);
  guild.Say(others[0], "The Black Keep fell! Send leapers first.");
  guild.Say(others[1], std::string(200, 'W'));
  guild.Say(others[2], "<color=#FF0000>red</color> {PLAYER} مرحبا بالجميع");
  guild.Report(others[3], dtos::alliancemessaging::LEAVE_ALLIANCE);
  guild.Say(player.Id(), "On my way. Arena 2 tonight!");
  player.Edit([](auto&) {});
  player.Expect("30/30");
  player.TakePicture("alliance_home");
  InGerman(player, "alliance_home");

  player.Tap(OnScreen::Text("Profile"));
  player.Expect("Settings");
  player.TakePicture("alliance_profile");
  InGerman(player, "alliance_profile");
  player.Tap(OnScreen("Popup/List/Member").At(0));
}

}  // namespace
}  // namespace game
