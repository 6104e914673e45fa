// Three whole clients on one server, from the founding of an alliance until its first leader has left.
#include <gmock/gmock.h>

#include "server/alliances.h"
#include "tests/client/menus/alliance/guild.h"

namespace game {
namespace {

/// When the links break, at each request of a player.
enum class Cut { Never, BeforeTheServerHears, BeforeTheAnswerArrives };

class ThreeMembers : public testing::TestWithParam<Cut> {
 protected:
  void Send(Fighter& player, const OnScreen& button) {
    // Only one link is broken at a time, because notices about others don't wait for those who are away.
    for (Fighter* each : {&ash_, &moss_, &fern_}) {
      each->Player().WaitUntil("the link is back", [] { return ServerConnection().AuthDone; });
    }
    player.Tap(button);
    if (GetParam() == Cut::BeforeTheAnswerArrives) game_.Server.Step(server::TestServer::STEP);
    if (GetParam() != Cut::Never) player.Client.CutLinks();
  }
  /// Waits until nothing covers the screen that has this on it.
  static void ExpectOpen(Fighter& player, const OnScreen& thing) { player.Player().WaitUntilUsable(thing, 30); }

  void Confirm(Fighter& player) { Send(player, "Buttons/Confirm"); }
  void Ask(Fighter& player, const OnScreen& button, const OnScreen& outcome) {
    player.Tap(button, 30);
    Confirm(player);
    player.Player().WaitFor(outcome, 30);
  }
  static void ReadNews(Fighter& player, const std::string& text) {
    player.Expect(text, 30);
    player.Tap("Buttons/Confirm");
    player.Player().WaitUntilGone(OnScreen::Text(text));
  }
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
  ash_.Tap("CreateTab");
  ash_.Enter("Form/Name/Field", "Ford Keepers");
  Send(ash_, "Form/Create");
  EXPECT_EQ(OnServer(ash_).size(), GetParam() == Cut::BeforeTheAnswerArrives ? 1 : 0);
  ExpectOpen(ash_, "Chat/Send");
  EXPECT_EQ(ash_.Gold(), 700);
  ash_.Tap(OnScreen::Text("Profile"));
  ash_.Tap("Buttons/Settings");
  ash_.Enter("Description/Field", "We hold the ford.");
  Send(ash_, "Buttons/Save");
  ash_.Expect("We hold the ford.", 30);
  ClosePopups(ash_);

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

  // One is invited, and at first refuses.
  OpenAlliances(fern_);
  ClosePopups(fern_);
  ash_.Tap(OnScreen::Text("Profile"));
  ash_.Tap("Buttons/Invite");
  ash_.Enter("Search/Name/Field", "Fern");
  ash_.Tap("Search/Go");
  ash_.Tap(OnScreen::Text("FERNWICK"));
  Ask(ash_, "Buttons/Invite", "Buttons/CancelInvitation");
  Ask(ash_, "Buttons/CancelInvitation", "Buttons/Invite");
  Ask(ash_, "Buttons/Invite", "Buttons/CancelInvitation");
  fern_.Tap("InvitationsTab");
  fern_.Tap("Invitations/Discard");
  Confirm(fern_);
  ExpectOpen(ash_, "Buttons/Invite");
  Ask(ash_, "Buttons/Invite", "Buttons/CancelInvitation");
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
  Ask(ash_, "Buttons/Promote", OnScreen::Text("(Elder)"));
  ReadNews(moss_, "Your new rank: Elder");
  Ask(ash_, "Buttons/Demote", OnScreen::Text("(Member)"));
  ReadNews(moss_, "Your new rank: Member");
  Ask(ash_, "Buttons/Promote", OnScreen::Text("(Elder)"));
  ReadNews(moss_, "Your new rank: Elder");
  ash_.Tap("Frame/Close");
  fern_.Expect("MOSSBACK is now Elder (by ASHKEEPER)");
  OpenMember(moss_, "FERNWICK");
  moss_.Tap("Buttons/Kick");
  Confirm(moss_);
  ReadNews(fern_, "You were removed from your alliance. Others are looking for fighters like you.");
  ExpectOpen(fern_, "MainMenu/Alliance");
  ReadNews(ash_, "FERNWICK was removed from the alliance.");
  for (Fighter* player : {&ash_, &moss_}) player->Player().WaitUntilGone(OnScreen::Text("FERNWICK").Inside("Members"));

  // The leader leaves.
  ash_.Tap(OnScreen::Text("Profile"));
  ash_.Tap("Buttons/Leave");
  ash_.Tap("Assign");
  Confirm(ash_);
  ash_.Expect("Fight together!", 30);  // founders haven't seen it
  ClosePopups(ash_);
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
  moss_.Expect("Hello there!");
  // Nothing has happened twice.
  const auto feed = server::Alliances(game_.Server.Disk(), game_.Server.Now()).GetFeed(OnServer(moss_).id());
  std::string kinds;
  for (const auto& entry : feed.msgs()) kinds += std::to_string(entry.type());
  EXPECT_EQ(kinds, "1110055542");

  // The last one puts out the light.
  moss_.Tap(OnScreen::Text("Profile"));
  moss_.Tap("Buttons/Leave");
  Confirm(moss_);
  ExpectOpen(moss_, "JoinTab");
  EXPECT_EQ(OnServer(moss_).size(), 0);
}

INSTANTIATE_TEST_SUITE_P(OnAnyLink, ThreeMembers,
                         testing::Values(Cut::Never, Cut::BeforeTheServerHears, Cut::BeforeTheAnswerArrives));

}  // namespace
}  // namespace game
