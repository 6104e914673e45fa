#include <gmock/gmock.h>

#include "engine/widgets/input_field.h"
#include "tests/client/menus/alliance/guild.h"

namespace game {
namespace {

using dtos::alliance::AllianceMemberRole;
using dtos::alliancemessaging::CommsFeedMsg;
using testing::Contains;
using testing::Not;

CommsFeedMsg MakeLine(const std::string& playerId, const std::string& text) {
  CommsFeedMsg entry;
  entry.set_playerid(playerId);
  entry.mutable_chatdata()->set_msg(text);
  return entry;
}

CommsFeedMsg MakeNotice(dtos::alliancemessaging::CommsFeedMsgType type, const std::string& playerId) {
  CommsFeedMsg entry;
  entry.set_playerid(playerId);
  entry.set_type(type);
  return entry;
}

/// 29 members whose names are long, in many scripts, and look like markup.
std::vector<std::string> Fill(OnlineGame& game, Guild& guild) {
  const char* const names[] = {"Wilhelmina the Tall",  "WWWWWWWWWWWWWWWWWWWW",           "<b>Iron</b> {PLAYER}",
                               "كتيبة الصحراء الكبرى", "龍の騎士団の団長である私は強い", "Copper Owl"};
  std::vector<std::string> members;
  for (int i = 0; i < 29; ++i) {
    const AllianceMemberRole role = i < 3   ? dtos::alliance::CO_LEADER
                                    : i < 8 ? dtos::alliance::ELDER
                                            : dtos::alliance::MEMBER;
    members.push_back(AddStranger(game, names[i % 6], 1700 - 37 * i));
    guild.Add(members.back(), role);
  }
  return members;
}

void OpenAlliance(Fighter& player) {
  player.Tap("MainMenu/Alliance");
  player.Player().WaitUntilUsable("Chat/Send");
}

TEST(AllianceScreens, ShowWhatMembersWriteAtAnyLengthAndInAnyScript) {
  OnlineGame game;
  Fighter leader(game);
  Guild guild(game);
  guild.Add(leader.Id(), dtos::alliance::LEADER);
  leader.Edit([](server::Account& account) { account.set_rating(1284); });
  OpenAlliance(leader);
  leader.Expect("KEEPERS OF THE FORD");
  leader.TakePictures("alliance_home_alone");

  const std::vector<std::string> members = Fill(game, guild);
  for (CommsFeedMsg entry :
       {MakeNotice(dtos::alliancemessaging::JOIN_ALLIANCE, members[1]), MakeLine(members[1], std::string(200, 'W')),
        MakeLine(members[2], "<color=#FF0000>red</color> {PLAYER} مرحبا بالجميع"),
        MakeLine(members[0], "The Black Keep fell! Send leapers first."),
        MakeNotice(dtos::alliancemessaging::LEAVE_ALLIANCE, members[4]), MakeLine(leader.Id(), "On my way!")}) {
    guild.OnServer().AddToFeed(guild.Id, &entry);
  }
  leader.Edit([](auto&) {});
  leader.Expect("30/30");
  leader.TakePictures("alliance_home");
  EXPECT_THAT(leader.Player().ReadScreen(), Contains("<color=#FF0000>red</color> {PLAYER} مرحبا بالجميع"));

  leader.Tap(OnScreen::Text("Profile"));
  leader.Player().WaitUntilUsable("Buttons/Settings");
  leader.TakePictures("alliance_profile");
  leader.Tap("Buttons/Leave");
  leader.Player().WaitUntilUsable(OnScreen("Assign").At(0));
  leader.TakePictures("alliance_successor");
}

TEST(AllianceScreens, WhatThePlayerHasJustReadIsNoNewsOnTheMainMenu) {
  OnlineGame game;
  Fighter reader(game);
  Guild guild(game);
  guild.Add(reader.Id(), dtos::alliance::LEADER);
  CommsFeedMsg entry = MakeLine(AddStranger(game, "Iron Petal", 1466), "Hello there!");
  guild.OnServer().AddToFeed(guild.Id, &entry);
  reader.Client.Options.Setup = [](AppOptions& options) {
    options.Scenes = GetScenes();
    options.StartTime += std::chrono::years(1);  // a player who set the device's clock wrong
  };
  reader.Relaunch();
  reader.ReachMenu();
  const OnScreen badge = OnScreen::Text("1").Inside("Alliance");
  reader.Player().WaitFor(badge);
  OpenAlliance(reader);
  reader.Expect("just now");
  // Nor is what they have written, even if its answer comes when the screen has gone.
  reader.Enter("Chat/Write", "Hi!");
  game.Server.Network().Faults = {.MinDelay = std::chrono::seconds(1), .MaxDelay = std::chrono::seconds(1)};
  reader.Tap("Chat/Send");
  reader.Player().PressBack();
  reader.Player().WaitUntilUsable("MainMenu/Alliance");
  EXPECT_FALSE(reader.Player().Sees(badge));
  game.RunFor(5);
  EXPECT_EQ(guild.OnServer().GetFeed(guild.Id).msgs_size(), 2);
  EXPECT_FALSE(reader.Player().Sees(badge));
}

TEST(AllianceScreens, GiveBackLinesThatTheServerFoundTooHasty) {
  OnlineGame game;
  Fighter writer(game);
  Guild guild(game);
  guild.Add(writer.Id(), dtos::alliance::LEADER);
  writer.Edit([](auto&) {});
  OpenAlliance(writer);
  game.Server.Network().Faults = {.MinDelay = std::chrono::milliseconds(300),
                                  .MaxDelay = std::chrono::milliseconds(300)};
  for (int line = 1; line <= 7; ++line) {
    writer.Enter("Chat/Write", fmt::format("{}!", line));
    writer.Tap("Chat/Send");
  }
  writer.Enter("Chat/Write", "And");
  writer.Expect("Not so fast");
  writer.Player().Wait(1);
  writer.TakePictures("alliance_chat_haste");
  EXPECT_EQ(writer.Player().Find("Chat/Write")->GetComponent<InputField>()->Text(), "6! 7! And");
  EXPECT_EQ(guild.OnServer().GetFeed(guild.Id).msgs_size(), 5);
}

TEST(AllianceScreens, ProfilesShowWhatThePlayerMayDoAndFollowTheServer) {
  OnlineGame game;
  Fighter player(game);
  player.Tap("MainMenu/Player");
  player.Expect("ASHKEEPER");
  player.TakePictures("player_profile_own");
  player.Tap("Frame/Close");

  Guild guild(game);
  guild.Add(player.Id(), dtos::alliance::LEADER);
  const std::string friendId = AddStranger(game, "Iron Petal", 1466), strangerId = AddStranger(game, "Copper Owl", 900);
  guild.Add(friendId, dtos::alliance::ELDER);
  CommsFeedMsg left = MakeNotice(dtos::alliancemessaging::LEAVE_ALLIANCE, strangerId);
  guild.OnServer().AddToFeed(guild.Id, &left);
  player.Edit([](auto&) {});
  OpenAlliance(player);

  player.Tap(OnScreen::Text("IRON PETAL"));
  player.Expect("(Elder)");
  player.TakePictures("player_profile");
  guild.OnServer().SetRole(friendId, dtos::alliance::CO_LEADER);
  player.Edit([](auto&) {});
  player.Expect("(Co-leader)");
  player.Player().Tap(player.Player().Locate("Buttons/Promote"));
  player.Expect("An alliance can have only one leader.");
  player.TakePictures("player_profile_reason");

  // Profiles lead to each other, and the next closes the one before.
  player.Tap("Body/Alliance");
  player.Player().WaitUntilUsable("Buttons/Leave");
  player.Tap(OnScreen::Text("IRON PETAL").Inside("Body"));
  player.Expect("(Co-leader)");
  player.Tap("Frame/Close");
  player.Player().WaitUntilUsable("Chat/Send");

  player.Tap(OnScreen::Text("COPPER OWL has left"));
  player.Tap("Buttons/Invite");
  player.TakePictures("alliance_invite_question");
  player.Tap("Buttons/Confirm");
  player.Player().WaitUntilUsable("Buttons/CancelInvitation");
  player.TakePictures("player_profile_invited");
  EXPECT_TRUE(guild.OnServer().FindInvitation(guild.Id, strangerId));
}

TEST(AllianceScreens, TellWhyAnAllianceCantBeJoined) {
  OnlineGame game;
  Guild guild(game, "Keepers of the Ford", [](dtos::alliance::AllianceCreate& wish) { wish.set_minelo(2000); });
  guild.Add(AddStranger(game, "Iron Petal", 1466), dtos::alliance::LEADER);
  Fighter player(game);
  player.Tap("MainMenu/Alliance");
  player.TakePicture("alliance_opening");
  player.Enter("Filters/Name/Field", "Keep");
  player.Tap("Filters/Search");
  player.Tap(OnScreen::Text("KEEPERS OF THE FORD"));
  player.Player().WaitFor("Buttons/Join");
  player.Expect("2,000+");
  player.Player().Wait(0.5);
  player.Player().Tap(player.Player().Locate("Buttons/Join"));
  player.Expect("Your rating is too low for this alliance.");
  player.TakePictures("alliance_profile_closed");
  player.Tap("Frame/Close");

  guild.OnServer().Delete(guild.Id);
  game.RunFor(61);  // until its record is too old to be shown
  player.Tap(OnScreen::Text("KEEPERS OF THE FORD"));
  player.Expect("This alliance doesn't exist any more.");
  player.TakePictures("alliance_gone");
  player.Tap("Buttons/Confirm");
  player.Player().WaitUntilUsable("JoinTab");
}

TEST(AllianceScreens, WhoeverIsRemovedWhileTheyOpenComesBackToTheMenu) {
  OnlineGame game;
  Fighter member(game);
  Guild guild(game);
  guild.Add(AddStranger(game, "Leader", 500), dtos::alliance::LEADER);
  guild.Add(member.Id(), dtos::alliance::MEMBER);
  member.Edit([](auto&) {});
  member.Player().WaitUntilUsable("MainMenu/Alliance");
  member.Tap("MainMenu/Alliance");
  // The notice arrives before the first frame of the new screen.
  const std::string id = member.Id();
  guild.OnServer().RemoveMember(guild.Id, id);
  dtos::alliance::AllianceInformKicked notice;
  notice.set_targetplayerid(id);
  ServerConnection().Publish(msgtypes::AllianceInformKicked, notice);
  member.Player().WaitUntilUsable("MainMenu/Alliance", 20);
}

TEST(AllianceScreens, AProfileStaysIfItCantBeFetchedAgain) {
  OnlineGame game;
  Guild own(game), wolves(game, "Iron Wolves");
  Fighter member(game);
  own.Add(member.Id(), dtos::alliance::LEADER);
  const std::string owlId = AddStranger(game, "Copper Owl", 900);
  wolves.Add(owlId, dtos::alliance::LEADER);
  CommsFeedMsg left = MakeNotice(dtos::alliancemessaging::LEAVE_ALLIANCE, owlId);
  own.OnServer().AddToFeed(own.Id, &left);
  member.Edit([](auto&) {});
  OpenAlliance(member);
  member.Tap(OnScreen::Text("COPPER OWL has left"));
  member.Expect("IRON WOLVES");
  member.Tap("Frame/Close");
  member.Client.Network->EditAnswer = [](const std::string& url, std::optional<std::string>& body) {
    if (url.ends_with(".json")) body.reset();
  };
  member.Tap(OnScreen::Text("COPPER OWL has left"));
  member.Player().Wait(2);
  member.Expect("IRON WOLVES");
}

}  // namespace
}  // namespace game
