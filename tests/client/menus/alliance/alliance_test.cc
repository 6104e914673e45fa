#include <gmock/gmock.h>

#include "client/player/alliances/alliance_service.h"
#include "tests/client/menus/alliance/guild.h"

namespace game {
namespace {

void Say(Guild& guild, const std::string& playerId, const std::string& line) {
  dtos::alliancemessaging::CommsFeedMsg entry;
  entry.set_playerid(playerId);
  entry.mutable_chatdata()->set_msg(line);
  guild.OnServer().AddToFeed(guild.Id, &entry);
}

TEST(AllianceScreens, ShowASmallAndAFullAlliance) {
  OnlineGame game;
  Fighter player(game);
  Guild guild(game);
  guild.Add(player.Id(), dtos::alliance::LEADER);
  player.Edit([](auto&) {});
  player.Tap("MainMenu/Alliance");
  player.Expect("KEEPERS OF THE FORD");
  player.TakePicture("alliance_home_alone");

  const char* const names[] = {"Wilhelmina the Tall",  "WWWWWWWWWWWWWWWWWWWW",           "<b>Iron</b> {PLAYER}",
                               "كتيبة الصحراء الكبرى", "龍の騎士団の団長である私は強い", "Copper Owl"};
  std::vector<std::string> others;
  for (int i = 1; i < 30; ++i) {
    const auto role = i < 3 ? dtos::alliance::CO_LEADER : i < 8 ? dtos::alliance::ELDER : dtos::alliance::MEMBER;
    others.push_back(AddStranger(game, names[i % 6], 1700 - 37 * i));
    guild.Add(others.back(), role);
  }
  Say(guild, others[0], "The Black Keep fell! Send leapers first.");
  Say(guild, others[1], std::string(200, 'W'));
  Say(guild, others[2], "<color=#FF0000>red</color> {PLAYER} مرحبا بالجميع");
  Say(guild, player.Id(), "On my way. Arena 2 tonight!");
  player.Edit([](auto&) {});
  player.Expect("30/30");
  player.TakePictures("alliance_home");

  player.Tap(OnScreen::Text("Profile"));
  player.Expect("Settings");
  player.TakePictures("alliance_profile");
}

}  // namespace
}  // namespace game
