// Three whole clients on one server, from the founding of an alliance until its first leader has left.
#include <gmock/gmock.h>

#include "server/alliances.h"
#include "tests/client/menus/alliance/guild.h"

namespace game {
namespace {

/// With a number, the link breaks that many steps after each request that a player confirms: before the server has got
/// it, or before its answer has arrived.
class ThreeMembers : public testing::TestWithParam<int> {
 protected:
  static constexpr int NEVER = -1;

  void Send(Fighter& player, const OnScreen& button) {
    // Only one link is broken at a time, because notices about others don't wait for those who are away.
    for (Fighter* each : {&ash_, &moss_, &fern_}) {
      each->Player().WaitUntil("the link is back", [] { return ServerConnection().AuthDone; });
    }
    player.Tap(button);
    if (GetParam() == NEVER) return;
    for (int i = 0; i < GetParam(); ++i) game_.Step();
    player.Client.CutLinks();
  }
  /// Waits until nothing covers the screen that has this on it.
  static void ExpectOpen(Fighter& player, const OnScreen& thing) { player.Player().WaitUntilUsable(thing, 30); }

  void Confirm(Fighter& player) { Send(player, "Buttons/Confirm"); }
  void OpenAlliances(Fighter& player) { player.Tap("MainMenu/Alliance"); }
  static void ClosePopups(Fighter& player) {
    player.Player().WaitFor("Frame/Ribbon");
    while (player.Player().Sees("Frame/Ribbon")) {
      player.Player().PressBack();
      player.Player().Wait(0.6);
    }
  }
  void Say(Fighter& player, const std::string& line) {
    player.Tap("Chat/Write");
    player.Player().Type(line);
    Send(player, "Chat/Send");
  }
  void OpenMember(Fighter& player, const std::string& name) {
    player.Tap(OnScreen::Text(name).Inside("Members/List"));
    ExpectOpen(player, "Frame/Close");
  }

  AllianceInfo OnServer(Fighter& player) {
    return server::Alliances(game_.Server.Disk(), game_.Server.Now()).GetOf(player.Id());
  }

  OnlineGame game_;
  Fighter ash_{game_, "Ashkeeper"};
  Fighter moss_{game_, "Mossback"};
  Fighter fern_{game_, "Fernwick"};
};

TEST_P(ThreeMembers, FoundJoinTalkPromoteRemoveAndLeave) {
  // One founds.
  OpenAlliances(ash_);
  ClosePopups(ash_);
  ash_.Tap("CreateTab");
  ash_.Enter("Form/Name/Field", "Ford Keepers");
  Send(ash_, "Form/Create");
  ExpectOpen(ash_, "Chat/Send");
  EXPECT_EQ(ash_.Gold(), 700);

  // One finds it and joins.
  OpenAlliances(moss_);
  ClosePopups(moss_);
  moss_.Tap("JoinTab");
  moss_.Enter("Filters/Name/Field", "Ford");
  moss_.Tap("Filters/Search");
  moss_.Tap(OnScreen::Text("FORD KEEPERS"));
  moss_.Tap("Buttons/Join");
  Confirm(moss_);
  ExpectOpen(moss_, "Chat/Send");
  ash_.Expect("MOSSBACK has joined");
  ash_.Expect("2/30");

  // One is invited.
  OpenAlliances(fern_);
  ClosePopups(fern_);
  ash_.Tap(OnScreen::Text("Profile"));
  ash_.Tap("Buttons/Invite");
  ash_.Enter("Search/Name/Field", "Fern");
  ash_.Tap("Search/Go");
  ash_.Tap(OnScreen::Text("FERNWICK"));
  ash_.Tap("Buttons/Invite");
  Confirm(ash_);
  ExpectOpen(ash_, "Buttons/CancelInvitation");
  fern_.Tap("InvitationsTab");
  fern_.Tap("Invitations/Join");
  Confirm(fern_);
  ExpectOpen(fern_, "Chat/Send");
  ClosePopups(ash_);
  ash_.Expect("3/30");

  // They talk.
  Say(fern_, "Hello there!");
  Say(moss_, "Welcome, Fernwick.");
  for (Fighter* player : {&ash_, &moss_, &fern_}) {
    player->Expect("Hello there!");
    player->Expect("Welcome, Fernwick.");
  }

  // One is promoted, and removes another.
  OpenMember(ash_, "MOSSBACK");
  ash_.Tap("Buttons/Promote");
  Confirm(ash_);
  moss_.Expect("Your new rank: Elder", 30);
  moss_.Tap("Buttons/Confirm");
  ash_.Expect("(Elder)");
  ash_.Tap("Frame/Close");
  fern_.Expect("MOSSBACK is now Elder");
  OpenMember(moss_, "FERNWICK");
  moss_.Tap("Buttons/Kick");
  Confirm(moss_);
  fern_.Expect("You were removed from your alliance. Others are looking for fighters like you.", 30);
  fern_.Tap("Buttons/Confirm");
  ExpectOpen(fern_, "MainMenu/Alliance");
  ash_.Expect("FERNWICK was removed from the alliance.");
  ash_.Tap("Buttons/Confirm");
  for (Fighter* player : {&ash_, &moss_}) player->Player().WaitUntilGone(OnScreen::Text("FERNWICK").Inside("Members"));

  // The leader leaves.
  ash_.Tap(OnScreen::Text("Profile"));
  ash_.Tap("Buttons/Leave");
  ash_.Tap("Assign");
  Confirm(ash_);
  ExpectOpen(ash_, "JoinTab");
  moss_.Expect("ASHKEEPER has left");
  moss_.Expect("Your new rank: Leader");

  // All of it is there after a restart.
  game_.Server.Restart();
  for (Fighter* player : {&ash_, &moss_, &fern_}) {
    player->Relaunch();
    player->ReachMenu();
    OpenAlliances(*player);
  }
  ExpectOpen(ash_, "JoinTab");
  ExpectOpen(fern_, "JoinTab");
  moss_.Expect("ASHKEEPER has left");
  for (const char* line : {"Hello there!", "Welcome, Fernwick.", "MOSSBACK is now Elder"}) {
    EXPECT_EQ(std::ranges::count(moss_.Player().ReadScreen(), line), 1) << line;
  }
  const AllianceInfo alliance = OnServer(moss_);
  EXPECT_EQ(alliance.size(), 1);
  EXPECT_EQ(alliance.members(0).role(), dtos::alliance::LEADER);
}

INSTANTIATE_TEST_SUITE_P(OnAnyLink, ThreeMembers, testing::Values(-1, 0, 1, 2));

}  // namespace
}  // namespace game
