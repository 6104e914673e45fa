// Three whole clients on one server, from the founding of an alliance until its first leader has left.
#include <gmock/gmock.h>

#include "server/alliances.h"
#include "tests/client/menus/alliance/guild.h"

namespace game {
namespace {

using testing::Contains;
using testing::HasSubstr;
using testing::Not;

/// With a number, the link breaks that many steps after each request that a player confirms: before the server has got
/// it, or before its answer has arrived.
class ThreeMembers : public testing::TestWithParam<int> {
 protected:
  static constexpr int NEVER = -1;

  void Send(Fighter& player, const OnScreen& button) {
    player.Tap(button);
    if (GetParam() == NEVER) return;
    for (int i = 0; i < GetParam(); ++i) game_.Step();
    player.Client.CutLinks();
  }
  /// Waits until nothing covers the screen that has this on it.
  static void ExpectOpen(Fighter& player, const OnScreen& thing) { player.Player().WaitUntilUsable(thing, 30); }

  void Confirm(Fighter& player) { Send(player, "Buttons/Confirm"); }
  void OpenAlliances(Fighter& player) { player.Tap("MainMenu/Alliance"); }
  /// The first visit has one.
  void ClosePromotion(Fighter& player) {
    player.Player().WaitFor("Ribbon");
    player.Player().PressBack();
    player.Player().WaitUntilGone("Ribbon");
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
};

TEST_P(ThreeMembers, FoundJoinTalkPromoteRemoveAndLeave) {
  Fighter ash(game_, "Ashkeeper"), moss(game_, "Mossback"), fern(game_, "Fernwick");

  // One founds.
  OpenAlliances(ash);
  ClosePromotion(ash);
  ash.Tap("CreateTab");
  ash.Enter("Form/Name/Field", "Ford Keepers");
  Send(ash, "Form/Create");
  ExpectOpen(ash, "Chat/Send");
  EXPECT_EQ(ash.Gold(), 700);

  // One finds it and joins.
  OpenAlliances(moss);
  ClosePromotion(moss);
  moss.Tap("JoinTab");
  moss.Enter("Filters/Name/Field", "Ford");
  moss.Tap("Filters/Search");
  moss.Tap(OnScreen::Text("FORD KEEPERS"));
  moss.Tap("Buttons/Join");
  Confirm(moss);
  ExpectOpen(moss, "Chat/Send");
  ash.Expect("MOSSBACK has joined");
  ash.Expect("2/30");

  // One is invited.
  OpenAlliances(fern);
  ClosePromotion(fern);
  ash.Tap(OnScreen::Text("Profile"));
  ash.Tap("Buttons/Invite");
  ash.Enter("Search/Name/Field", "Fern");
  ash.Tap("Search/Go");
  ash.Tap(OnScreen::Text("FERNWICK"));
  ash.Tap("Buttons/Invite");
  Confirm(ash);
  ExpectOpen(ash, "Buttons/CancelInvitation");
  fern.Tap("InvitationsTab");
  fern.Tap("Invitations/Join");
  Confirm(fern);
  ExpectOpen(fern, "Chat/Send");
  while (!ash.Player().Sees("Chat/Send") || ash.Player().Sees("Ribbon")) {
    ash.Player().PressBack();
    ash.Player().Wait(0.6);
  }
  ash.Expect("3/30");

  // They talk.
  Say(fern, "Hello there!");
  Say(moss, "Welcome, Fernwick.");
  for (Fighter* player : {&ash, &moss, &fern}) {
    player->Expect("Hello there!");
    player->Expect("Welcome, Fernwick.");
  }

  // One is promoted, and removes another.
  OpenMember(ash, "MOSSBACK");
  ash.Tap("Buttons/Promote");
  Confirm(ash);
  moss.Expect("Your new rank: Elder", 30);
  moss.Tap("Buttons/Confirm");
  ash.Expect("(Elder)");
  ash.Tap("Frame/Close");
  fern.Expect("MOSSBACK is now Elder");
  OpenMember(moss, "FERNWICK");
  moss.Tap("Buttons/Kick");
  Confirm(moss);
  fern.Expect("You were removed from your alliance. Others are looking for fighters like you.", 30);
  fern.Tap("Buttons/Confirm");
  ExpectOpen(fern, "MainMenu/Alliance");
  ash.Expect("2/30");
  moss.Expect("2/30");
  EXPECT_THAT(moss.Player().ReadScreen(), Not(Contains("FERNWICK")));

  // The leader leaves.
  ash.Tap(OnScreen::Text("Profile"));
  ash.Tap("Buttons/Leave");
  ash.Tap("Assign");
  Confirm(ash);
  ExpectOpen(ash, "JoinTab");
  moss.Expect("ASHKEEPER has left");
  moss.Expect("Your new rank: Leader");

  // All of it is there after a restart.
  game_.Server.Restart();
  for (Fighter* player : {&ash, &moss, &fern}) {
    player->Relaunch();
    player->ReachMenu();
    OpenAlliances(*player);
  }
  ExpectOpen(ash, "JoinTab");
  ExpectOpen(fern, "JoinTab");
  moss.Expect("ASHKEEPER has left");
  for (const char* line : {"Hello there!", "Welcome, Fernwick.", "MOSSBACK is now Elder"}) {
    EXPECT_EQ(std::ranges::count(moss.Player().ReadScreen(), line), 1) << line;
  }
  const AllianceInfo alliance = OnServer(moss);
  EXPECT_EQ(alliance.size(), 1);
  EXPECT_EQ(alliance.members(0).role(), dtos::alliance::LEADER);
}

INSTANTIATE_TEST_SUITE_P(OnAnyLink, ThreeMembers, testing::Values(-1, 0, 1, 2));

}  // namespace
}  // namespace game
