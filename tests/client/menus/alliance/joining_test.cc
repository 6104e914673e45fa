#include <gmock/gmock.h>

#include "client/menus/alliance/alliance_lists.h"
#include "client/player/alliances/alliance_service.h"
#include "engine/canvas/image.h"
#include "tests/client/menus/alliance/guild.h"

namespace game {
namespace {

TEST(JoiningAlliances, TheFirstVisitorOfAnEmptyServerFoundsOne) {
  OnlineGame game;
  Fighter founder(game);
  founder.Edit([](server::Account& account) { SetWealth(account.mutable_wallet(), {.Gold = 250, .Gems = 1000}); });
  founder.TakePictures("alliance_main_menu");
  founder.Tap("MainMenu/Alliance");
  founder.Expect("No alliance is open to you yet. Create one, and others will follow your banner.");
  founder.TakePictures("alliance_join_empty");
  founder.Tap("InvitationsTab");
  founder.TakePictures("alliance_invitations_empty");
  founder.Tap("JoinTab");
  founder.Tap("FoundOne");
  founder.TakePictures("alliance_create");

  // Who lacks gold can buy it, and what the server would refuse is told before.
  founder.Enter("Form/Name/Field", "  Be");
  founder.Tap("Form/Create");
  founder.Expect("Not enough gold");
  founder.Tap("Buttons/Buy");
  founder.Expect("The name needs 3 to 20 characters.");
  founder.TakePictures("alliance_create_refused");
  founder.Tap("Buttons/Confirm");
  founder.Player().WaitUntilGone("Ribbon");

  founder.Enter("Form/Name/Field", " Bears <b>{NAME} ");
  founder.Enter("Description/Field", "We like honey.");
  founder.Tap("Form/Location/Button");
  founder.TakePictures("alliance_locations");
  founder.Tap(OnScreen::Text("Europe"));
  founder.Tap("Banner/Change");
  founder.Player().WaitFor("Badges");
  founder.TakePictures("alliance_badges");
  founder.Tap(OnScreen("Badges/badge_cell").At(8));
  founder.Player().WaitUntilGone("Ribbon");
  founder.Tap("Form/Type/Next");
  founder.Tap("Form/RequiredScore/Previous");
  founder.TakePictures("alliance_create_filled");
  founder.Tap("Form/Create");
  founder.Player().WaitUntilGone("Form", 20);

  const AllianceInfo founded = server::Alliances(game.Server.Disk(), game.Server.Now()).GetOf(founder.Id());
  EXPECT_EQ(founded.name(), "Bears <b>{NAME}");
  EXPECT_EQ(founded.description(), "We like honey.");
  EXPECT_EQ(founded.location(), "EU");
  EXPECT_EQ(founded.badge(), "bear");
  EXPECT_FALSE(founded.open());
  EXPECT_EQ(founded.minelo(), 2000);
  EXPECT_EQ(founder.Gold(), 0);
}

TEST(JoiningAlliances, WaitsForTheFirstCampaign) {
  OnlineGame game;
  GameUser newcomer(game);
  newcomer.ReachMenu();
  Guild guild(game);
  guild.OnServer().Invite(guild.Id, newcomer.Data().PlayerID());
  newcomer.Edit([](auto&) {});
  EXPECT_EQ(newcomer.Client.Get<AllianceService>().PlayerInvitations().size(), 1u);
  EXPECT_FALSE(newcomer.Player().Sees(OnScreen::Text("1").Inside("Alliance"))) << "a badge that leads nowhere";
  newcomer.TakePicture("alliance_locked");
  newcomer.Tap("MainMenu/Alliance");
  newcomer.Expect("Win both sieges of the First Sparks campaign, and you can join an alliance or create your own.");
}

/// Founded by somebody who isn't online.
Guild AddGuild(OnlineGame& game, const std::string& name, int32_t rating,
               const std::function<void(dtos::alliance::AllianceCreate&)>& edit = {}) {
  Guild guild(game, name, edit);
  guild.Add(AddStranger(game, "Wilhelmina the Tall", rating), dtos::alliance::LEADER);
  return guild;
}

TEST(JoiningAlliances, ANewcomerFindsOneBySearchingForIt) {
  OnlineGame game;
  Guild dawn = AddGuild(game, "Embers of Dawn", 900);
  Guild wolves = AddGuild(game, "WWWWWWWWWWWWWWWWWWWW", 1200, [](dtos::alliance::AllianceCreate& wish) {
    wish.set_description(std::string(200, 'W'));
    wish.set_badge("wolf");
    wish.set_minelo(200);
  });
  AddGuild(game, "<b>كتيبة</b> 龍の騎士団 {X}", 1500, [](auto& wish) { wish.set_description("a\nb\nc"); });
  Fighter newcomer(game);
  newcomer.Tap("MainMenu/Alliance");
  newcomer.Expect("Fight together!");
  newcomer.TakePictures("alliance_promo");
  newcomer.Tap("Buttons/Ok");
  newcomer.Player().WaitUntilUsable("About/Join");
  newcomer.TakePictures("alliance_recommended");
  newcomer.Tap("Frame/Close");
  newcomer.Player().WaitUntilGone("Ribbon");
  EXPECT_FALSE(newcomer.Player().Sees(OnScreen::Text("WWWWWWWWWWWWWWWWWWWW"))) << "it needs a higher rating";

  // The search finds those too, and the headings sort them.
  newcomer.Tap("Filters/Search");
  newcomer.Expect("WWWWWWWWWWWWWWWWWWWW");
  newcomer.Tap("Filters/Location/Button");
  newcomer.Tap(OnScreen::Text("Europe"));
  newcomer.Tap("Filters/Search");
  newcomer.Expect("WWWWWWWWWWWWWWWWWWWW");
  newcomer.TakePictures("alliance_join");
  newcomer.Tap("Headings/Name");
  EXPECT_THAT(newcomer.Player().ReadScreen(), testing::IsSupersetOf({"EMBERS OF DAWN", "<B>كتيبة</B> 龍の騎士団 {X}"}));

  newcomer.Enter("Filters/Name/Field", "nobody");
  newcomer.Player().PressKey(Key::Enter);
  newcomer.Expect("There is no such alliance. Try another search, or create the one you are looking for.");
  newcomer.Enter("Filters/Name/Field", "ember");
  newcomer.Tap("Filters/Search");
  newcomer.Expect("EMBERS OF DAWN");

  // The next visit begins with all that are open to the player.
  newcomer.Player().PressBack();
  newcomer.Tap("MainMenu/Alliance");
  newcomer.Expect("<B>كتيبة</B> 龍の騎士団 {X}");
  newcomer.Tap(OnScreen::Text("EMBERS OF DAWN"));

  // One that has closed since then doesn't go on offering to join.
  const auto setOpen = [&](bool isOpen) {
    dtos::alliance::AllianceChangeSettings settings;
    settings.set_open(isOpen);
    settings.set_location("EU");
    settings.set_badge("tower");
    dawn.OnServer().ChangeSettings(dawn.Id, settings);
  };
  newcomer.Player().WaitUntilUsable("Buttons/Join");
  setOpen(false);
  newcomer.Tap("Buttons/Join");
  newcomer.Tap("Buttons/Confirm");
  newcomer.Expect("You can't join this alliance. It may have closed its gates or be full by now.");
  newcomer.Expect("(Invite only)");
  newcomer.Tap("Buttons/Confirm");
  newcomer.Player().WaitUntilGone("Buttons/Confirm");
  EXPECT_FALSE(newcomer.Player().Sees("Buttons/Join"));
  newcomer.TakePictures("alliance_profile_invite_only");
  newcomer.Tap("Frame/Close");
  newcomer.Player().WaitUntilGone("Ribbon");
  const auto getRowColor = [&](const char* name) {
    const auto row = newcomer.Player().Find(OnScreen::Text(name))->GetComponentInParents<AllianceListEntryDisplay>();
    return row->GetComponent<Image>()->GetColor();
  };
  EXPECT_NE(getRowColor("EMBERS OF DAWN"), getRowColor("<B>كتيبة</B> 龍の騎士団 {X}")) << "only one can be joined";
  dawn.OnServer().Invite(dawn.Id, newcomer.Id());
  newcomer.Edit([](auto&) {});
  newcomer.Player().WaitFor(OnScreen::Text("1").Inside("InvitationsTab"));
  EXPECT_EQ(getRowColor("EMBERS OF DAWN"), getRowColor("<B>كتيبة</B> 龍の騎士団 {X}")) << "it has invited the player";
  setOpen(true);
  game.RunFor(61);
  newcomer.Tap(OnScreen::Text("EMBERS OF DAWN"));
  newcomer.Tap("Buttons/Join");
  newcomer.Tap("Buttons/Confirm");
  newcomer.Player().WaitUntilUsable("Chat/Send", 20);
  EXPECT_EQ(wolves.OnServer().GetOf(newcomer.Id()).name(), "Embers of Dawn");
}

TEST(JoiningAlliances, TheWholeNameIsFoundFirstUnlessAHeadingSorts) {
  OnlineGame game;
  AddGuild(game, "Embers", 300);
  AddGuild(game, "Embers of Dawn", 900);
  Fighter newcomer(game);
  newcomer.Tap("MainMenu/Alliance");
  newcomer.Tap("Frame/Close");  // the promotion
  newcomer.Enter("Filters/Name/Field", "embers");
  newcomer.Tap("Filters/Search");
  for (const char* first : {"Embers", "Embers of Dawn"}) {
    newcomer.Player().Wait(1);
    const auto row = newcomer.Player().Find(OnScreen("Items/alliance_row").At(0));
    EXPECT_EQ(row->GetComponent<AllianceListEntryDisplay>()->Data()->name(), first);
    newcomer.Tap("Headings/Score");
  }
}

TEST(JoiningAlliances, TheRecommendedOneCanBeGoneBeforeThePlayerJoins) {
  OnlineGame game;
  Fighter newcomer(game);
  // While no alliance is open to the player, the promotion waits.
  newcomer.Tap("MainMenu/Alliance");
  newcomer.Player().WaitUntilUsable("FoundOne");
  newcomer.Player().PressBack();
  Guild dawn = AddGuild(game, "Embers of Dawn", 900);
  newcomer.Tap("MainMenu/Alliance");
  newcomer.Tap("Buttons/Ok");
  newcomer.Player().WaitUntilUsable("About/Join");
  dawn.OnServer().Delete(dawn.Id);
  AddGuild(game, "Pinewatch", 700);
  newcomer.Tap("About/Join");
  newcomer.Expect("PINEWATCH");
  newcomer.Tap("About/Join");
  newcomer.Player().WaitUntilUsable("Chat/Send", 20);
  EXPECT_EQ(dawn.OnServer().GetOf(newcomer.Id()).name(), "Pinewatch");
}

TEST(JoiningAlliances, OneThatTurnsOutToBeGoneLeavesTheList) {
  OnlineGame game;
  AddGuild(game, "Embers of Dawn", 900);
  Guild wolves = AddGuild(game, "Iron Wolves", 900);
  Fighter newcomer(game);
  newcomer.Tap("MainMenu/Alliance");
  newcomer.Tap("Frame/Close");  // the promotion
  newcomer.Expect("IRON WOLVES");
  wolves.OnServer().Delete(wolves.Id);
  game.RunFor(61);
  newcomer.Tap(OnScreen::Text("IRON WOLVES"));
  newcomer.Expect("This alliance doesn't exist any more.");
  newcomer.Tap("Buttons/Confirm");
  newcomer.Player().WaitUntilGone(OnScreen::Text("IRON WOLVES"));
  newcomer.Expect("EMBERS OF DAWN");
}

TEST(JoiningAlliances, InvitationsShowAtOnceAndWaitForAnAnswer) {
  OnlineGame game;
  Guild dawn = AddGuild(game, "Embers of Dawn", 900);
  Guild wolves = AddGuild(game, "Iron Wolves", 900, [](auto& wish) { wish.set_open(false); });
  Fighter fighter(game);
  for (const Guild& guild : {dawn, wolves}) dawn.OnServer().Invite(guild.Id, fighter.Id());
  fighter.Edit([](auto&) {});
  fighter.Player().WaitFor(OnScreen::Text("2").Inside("Alliance"));
  fighter.Tap("MainMenu/Alliance");
  fighter.Tap("Frame/Close");  // the promotion
  fighter.Expect("IRON WOLVES");
  fighter.TakePictures("alliance_invitations");

  fighter.Tap(OnScreen("Invitations/Discard").At(0));
  fighter.Tap("Buttons/Confirm");
  fighter.Player().WaitUntilGone(OnScreen::Text("EMBERS OF DAWN"));
  EXPECT_FALSE(dawn.OnServer().FindInvitation(dawn.Id, fighter.Id()));
  fighter.Tap("Invitations/Join");
  fighter.Tap("Buttons/Confirm");
  fighter.Player().WaitUntilUsable("Chat/Send", 20);
  EXPECT_EQ(dawn.OnServer().GetOf(fighter.Id()).id(), wolves.Id);
}

TEST(LeadingAlliances, TheLeaderChangesAllSettingsAndInvites) {
  OnlineGame game;
  Guild guild(game);
  Fighter leader(game);
  guild.Add(leader.Id(), dtos::alliance::LEADER);
  const std::string friendId = AddStranger(game, "Mossback", 1200);
  leader.Edit([](auto&) {});
  leader.Tap("MainMenu/Alliance");
  leader.Tap(OnScreen::Text("Profile"));
  leader.Tap("Buttons/Settings");
  leader.Expect("Europe");
  leader.TakePictures("alliance_settings");

  leader.Enter("Description/Field", "What a shit.");
  leader.Tap("Buttons/Save");
  leader.Expect("The settings are as before. Perhaps the description isn't allowed: please try another one.");
  leader.TakePictures("alliance_settings_refused");
  leader.Tap("Buttons/Confirm");
  leader.Enter("Description/Field", "Hello!");
  leader.Tap("Choices/Location/Button");
  leader.Tap(OnScreen::Text("Asia"));
  leader.Tap("Banner/Change");
  leader.Tap(OnScreen("Badges/badge_cell").At(11));
  leader.Tap("Choices/Type/Next");
  leader.Tap("Choices/RequiredScore/Next");
  leader.Tap("Buttons/Save");
  leader.Player().WaitUntilGone("Choices");
  leader.Expect("Hello!");  // in the profile
  const AllianceInfo changed = guild.OnServer().Get(guild.Id);
  EXPECT_EQ(changed.location() + changed.badge(), "ASship");
  EXPECT_FALSE(changed.open());
  EXPECT_EQ(changed.minelo(), 200);

  leader.Tap("Buttons/Invite");
  leader.Player().WaitUntilUsable("Search/Go");
  leader.TakePictures("alliance_invite_empty");
  leader.Enter("Search/Name/Field", "nobody");
  leader.Tap("Search/Go");
  leader.Expect("No player without an alliance has such a name.");
  leader.Enter("Search/Name/Field", "moss");
  leader.Tap("Search/Go");
  leader.Expect("MOSSBACK");
  leader.TakePictures("alliance_invite");
  leader.Tap(OnScreen::Text("MOSSBACK"));
  leader.Tap(OnScreen("Buttons/Invite").At(1));
  leader.Tap("Buttons/Confirm");
  leader.Player().WaitUntil("the server has it",
                            [&] { return guild.OnServer().FindInvitation(guild.Id, friendId).has_value(); });
  leader.Player().WaitUntilUsable("Buttons/CancelInvitation");
  leader.Player().PressBack();
  leader.Expect("Who should fight at your side?\nSearch for their name.");

  // Somebody who has joined another alliance since they were found leads there.
  const std::string owlId = AddStranger(game, "Copper Owl", 900);
  leader.Enter("Search/Name/Field", "copper");
  leader.Tap("Search/Go");
  leader.Expect("COPPER OWL");
  Guild(game, "Iron Wolves").Add(owlId, dtos::alliance::LEADER);
  leader.Tap(OnScreen::Text("COPPER OWL"));
  leader.Tap(OnScreen::Text("IRON WOLVES"));
  leader.Player().WaitUntilGone("Search/Go");
  leader.Expect("We hold the river and help each other. Ask before you attack the Black Keep, and bring leapers.");

  leader.Tap("Frame/Close");
  leader.Tap(OnScreen::Text("Profile"));
  leader.Tap("Buttons/Leave");
  leader.Expect("You are the last member. If you leave, KEEPERS OF THE FORD ends for good.");
  leader.TakePictures("alliance_disband_question");
}

}  // namespace
}  // namespace game
