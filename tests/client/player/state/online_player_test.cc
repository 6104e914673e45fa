// The player's services against the real server and the game's own content.

#include "tests/client/player/online_player.h"

#include "client/player/campaigns/cached_data_service.h"
#include "client/player/data/player_data_service.h"
#include "client/player/data/player_data_store.h"
#include "client/player/leagues/league_service.h"
#include "client/player/units/unit_lookups.h"
#include "protocol/campaign_progress.h"
#include "schemas/protocol/account.pb.h"
#include "server/inventory.h"
#include "server/story_progress.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

TEST_F(OnlinePlayerTest, ANewPlayerHasWhatTheServerGave) {
  const server::Account account = OnServer();
  EXPECT_FALSE(Player().IsDefaultPlayer());
  EXPECT_EQ(Data().UserName, account.name());
  EXPECT_EQ(Data().Wallet()->soft_currency(), Content().economy.newaccount().softcurrency());
  EXPECT_EQ(std::ssize(Data().Units()), account.units_size());
  // Client and server each build the playable army by their own code, and the results must be
  // identical.
  EXPECT_EQ(Player().MakePlayableArmy(*Player().ActiveArmy()).DebugString(),
            server::GetPlayableArmies(account, true).front().DebugString());
  EXPECT_TRUE(Player().ActiveArmy()->FollowsRules());
  EXPECT_TRUE(Data().HasFreeForge(dtos::inventory::PvE));
  EXPECT_EQ(Data().NextZozizInOnGoingCampaign(), 0);
  EXPECT_FALSE(Player().CanAccessPve());
  EXPECT_EQ(Player().GetUnitsOfInterestCount() + Player().GetKeysOfInterestCount(), 0);
  EXPECT_EQ(Leagues().CurrentArena()->id(), account.arena());
  EXPECT_EQ(Services::Get<CachedDataService>().GetCampaignCount(CampaignType::PVPArena),
            Content().campaigns.pvparenas_size());
}

TEST_F(OnlinePlayerTest, UpgradesAUnitForThePricesThatItShows) {
  const Entity* hero = Player().ActiveArmy()->Slots()[0].Unit();
  const core::UpgradeSettings& prices = Content().game.unitupgrades();
  // Money, copies and the catalyst of the first rank are given in plenty, so that the upgrades
  // reach at least rank 1.
  Edit([&](server::Account& account) {
    server::AddCurrency(account, {.Gold = 1'000'000});
    server::AddCopies(account, *hero, 10'000);
    const std::string& catalyst = GetRankUpRequirementForRank(hero, 0)->scatalysttype();
    server::AddCopies(account, *Player().Blueprints()->Get(catalyst), 1000);
  });
  int upgrades = 0;
  Player().UnitsUpgraded.Subscribe(&client_, [&](const auto&) { ++upgrades; });
  // Counted once before the loop, because each upgrade lowers the number.
  const int affordable = GetAvailableUpgradesCount(hero, prices);
  for (int i = 0; i < affordable; ++i) {
    // The price depends on the unit's present state, so it is read before the upgrade.
    const int32_t balance = Data().Wallet()->soft_currency() - GetUpgradeCurrencyCost(hero, prices);
    Player().UpgradeUnit(hero);
    if (i == 0) Disconnect();
    // Asked again while the first request is open, in the first round even after a cut. The
    // balance must fall by one price only.
    Player().UpgradeUnit(hero);
    Settle();
    EXPECT_EQ(Data().Wallet()->soft_currency(), balance);
  }
  EXPECT_EQ(upgrades, affordable);
  EXPECT_GE(GetRank(hero), 1);
  EXPECT_EQ(Player().MakePlayableArmy(*Player().ActiveArmy()).units(0).level(), 1 + affordable);
}

TEST_F(OnlinePlayerTest, FinishesAndRestartsCampaigns) {
  const core::CampaignLibrary& library = Content().campaigns;
  // Records the win on the server, always in the first difficulty of the first campaign.
  const auto win = [&](int32_t siege) {
    Edit([&](server::Account& account) {
      server::RecordWin(account.mutable_progress(), Campaign(library.pvecampaigns(0)), {0, 0, siege});
    });
  };
  win(0);
  EXPECT_EQ(Data().NextZozizInOnGoingCampaign(), 1);
  // Siege 0 is won already, so the loop starts at 1 and ends with the last siege.
  for (int32_t siege = 1; siege < library.pvecampaigns(0).difficulties(0).sieges_size(); ++siege) win(siege);
  EXPECT_TRUE(Player().CanAccessPvp());
  KillAndRestart();
  EXPECT_FALSE(Data().OnGoingCampaign());
  // With campaign 0 finished, campaign 1 is announced as new, even after a restart.
  EXPECT_THAT(Data().NewCampaignIndicators().campaigns(),
              testing::Contains(testing::Property(&client::NewIndicator::campaign, 1)));

  Player().SetOnGoingCampaign(0, 0);
  win(0);
  EXPECT_EQ(Data().NextZozizInOnGoingCampaign(), 1);
  // Only its address is handed over, so it has to live until Settle has brought the answer.
  ServerRequest reset;
  Player().ResetCampaignProgress(Campaign(library.pvecampaigns(0)), 0, &reset);
  Settle();
  EXPECT_EQ(GetDifficultyProgress(Data().CampaignProgress(), 0, 0)->zoziz(), 0);
}

TEST_F(OnlinePlayerTest, ChangesMadeWhileOfflineSurviveTheNextLogin) {
  const std::shared_ptr<PlayerArmy> army = Player().ActiveArmy();
  Disconnect();
  // Army, story and campaign are all changed without a link, and must reach the server after the
  // next login.
  army->Slots()[0].Equip(nullptr);
  Player().SaveDirtyArmies();
  Player().MarkStoryRead("dawn");
  Player().SetOnGoingCampaign(0, 1);
  Settle();
  // The same object, not just an equal one: whoever holds the army keeps editing the one that is
  // saved.
  EXPECT_EQ(Player().ActiveArmy(), army);
  EXPECT_EQ(OnServer().armies(0).DebugString(), army->Stored().DebugString());
  EXPECT_TRUE(Player().IsStoryRead("dawn"));
  EXPECT_EQ(Data().OnGoingCampaign()->difficulty(), 1);

  army->Slots()[1].Equip(nullptr);  // the player is still editing
  Disconnect();
  Settle();
  // The login must not replace an army with unsaved changes, or the empty slot 1 would be lost
  // before it is saved.
  EXPECT_EQ(Player().ActiveArmy(), army);
  Player().SaveDirtyArmies();
  Settle();
  EXPECT_EQ(OnServer().armies(0).slots(1).unitid(), "");

  // Nothing is unsaved now, so the server's version wins.
  Edit([](server::Account& account) { account.mutable_armies(0)->set_name("from another device"); });
  EXPECT_EQ(Player().ActiveArmy()->Stored().name(), "from another device");
}

TEST_F(OnlinePlayerTest, ClaimsAnEndedLeagueOnceWhereverTheLinkBreaks) {
  Edit([](server::Account& account) { account.add_progress()->set_siegeswon(2); });
  // The link is cut after 0 to 7 steps, so it breaks at different points of the claim.
  for (int stepsBeforeCut = 0; stepsBeforeCut < 8; ++stepsBeforeCut) {
    const auto joining = Leagues().UpdateCurrentLeague();
    ASSERT_TRUE(game_.RunUntil([&] { return joining->IsFinished(); }));
    const std::string leagueId = joining->GetAsset()->Message.id();
    // Every member counts as having played; the claim below is expected to bring gold.
    game_.Server.Game().Db().Execute("UPDATE league_members SET played = 1");
    const int32_t balance = Data().Wallet()->soft_currency();
    // One second past the end of the season.
    game_.Step(Content().economy.leagues().seasonhours() * 3600.0 + 1);
    Settle();
    ASSERT_TRUE(Leagues().HasClaimableLeagues());

    const auto claim = Leagues().ClaimRewardsForEndedLeague();
    for (int i = 0; i < stepsBeforeCut; ++i) game_.Step();
    Disconnect();
    ASSERT_TRUE(game_.RunUntil([&] { return claim->IsFinished(); })) << stepsBeforeCut;
    // The claim finishes only when the player is in another league, which the next round then
    // starts from.
    EXPECT_NE(Leagues().CurrentLeague()->Message.id(), leagueId);
    EXPECT_GT(claim->GetAsset()->EarnedWealth.Gold, 0);
    Settle();
    // A lower bound only; the next line ties the client's balance to the server's exactly.
    EXPECT_GE(Data().Wallet()->soft_currency(), balance + claim->GetAsset()->EarnedWealth.Gold);
    EXPECT_EQ(Data().Wallet()->soft_currency(), OnServer().wallet().soft_currency());
    EXPECT_FALSE(Leagues().HasClaimableLeagues());
  }
}

TEST_F(OnlinePlayerTest, EachMarkerIsOnTheDiskAtOnceAndIsWrittenOnlyOnce) {
  // Looked up on each call, because a restart builds the player's data anew and an old pointer
  // would dangle.
  const auto unit = [] { return Data().Units()[0].get(); };
  // Pairs of an action and the check that it took effect. The order matters at the end: the last
  // check is false beforehand only because the pair above it has added "key".
  const std::pair<std::function<void()>, std::function<bool()>> MARKERS[] = {
      {[] { Player().MarkUnitUsed("seen"); }, [] { return !Data().IsNewUnit("seen"); }},
      {[] { Player().MarkCampaignEntered(2); }, [] { return !Data().IsNewCampaign(2) && Data().IsNewCampaign(3); }},
      {[] { Player().MarkCampaignRewardsShown(0); },
       [] { return Player().HasShownCampaignRewards(0) && !Player().HasShownCampaignRewards(1); }},
      {[&] { Player().SetUnitReadLoreChapters(unit(), 2); },
       [&] { return Data().GetUnitReadLoreChapters(unit()) == 2; }},
      {[] { Player().SetActiveArmy(Data().Armies()[0].get()); }, [] { return !Data().ActiveArmyID().empty(); }},
      {[] { Player().AddPendingNotification("key"); }, [] { return Player().HasPendingNotification("key"); }},
      {[] { Player().RemovePendingNotification("key"); }, [] { return !Player().HasPendingNotification("key"); }},
  };
  const std::string playerId = Player().PlayerID();
  for (const auto& [mark, isMarked] : MARKERS) {
    EXPECT_FALSE(isMarked());
    mark();
    // Killed right after the mark, so the marker survives only if it was written at once.
    KillAndRestart();
    EXPECT_TRUE(isMarked());

    // With the file moved away, any write would create it again. Marking a second time and saving
    // without changes must both leave it missing. The next marker then writes a new file, which
    // has to hold the player's identity as well.
    std::filesystem::rename(SettingsFile(), SettingsFile() += ".moved");
    mark();
    Player().SaveLocalPlayerData();
    EXPECT_FALSE(std::filesystem::exists(SettingsFile()));
  }
  EXPECT_EQ(Player().PlayerID(), playerId);
}

TEST_F(OnlinePlayerTest, DamagedSettingsCostNoAccount) {
  const std::string playerId = Player().PlayerID();
  Player().MarkStoryRead("dawn");
  Settle();
  const std::filesystem::path file = SettingsFile();
  // Cuts the file to 40 bytes between the kill and the restart, as if a write had been broken off.
  KillAndRestart([&] { std::filesystem::resize_file(file, 40); });
  EXPECT_EQ(Player().PlayerID(), playerId);
  EXPECT_TRUE(Player().IsStoryRead("dawn"));

  SettingsStore& settings = client_.Use()->GetDevice().Settings();
  // This time the file is sound and only the player's entry is broken JSON. That is logged, but
  // the account is kept too.
  settings.SetString(StoredSettingsKey(server::TestServer::HOST), "{\"playerID\":");
  settings.Save();
  KillAndRestart();
  EXPECT_THAT(client_.Use().TakeErrors(), ElementsAre(HasSubstr("Unable to load player data")));
  EXPECT_EQ(Player().PlayerID(), playerId);
}

TEST_F(OnlinePlayerTest, SwitchesToAnotherAccountAndBack) {
  const std::string playerId = Player().PlayerID();
  // Read before the reset, since this token is what leads back to the account.
  const std::string token = Data().AuthToken();
  Player().ResetPlayerData();
  KillAndRestart();
  EXPECT_NE(Player().PlayerID(), playerId);
  Player().ResetPlayerTo(token);
  KillAndRestart();
  EXPECT_EQ(Player().PlayerID(), playerId);
}

TEST_F(OnlinePlayerTest, TakesANewNameAndNewTags) {
  dtos::account::Name name;
  name.set_name("Brunhild");
  std::string heard;
  Player().UserNameChanged.Subscribe(&client_, [&](const std::string& changed) { heard = changed; });
  // Sent as a bare message rather than through Player(), so the event and the count of changes
  // must follow from the server's answer.
  ServerConnection().SendMsg(msgtypes::ChangeName, name);
  Settle();
  EXPECT_EQ(heard, "Brunhild");
  EXPECT_EQ(Data().UserName, "Brunhild");
  EXPECT_EQ(Data().TimesUserNameChanged, 1);

  Edit([](server::Account& account) { account.add_tags("debug"); });
  EXPECT_TRUE(Player().IsDebugUser());
  // The account's new tag comes after the one that was there already.
  EXPECT_THAT(client_.Use()->Global<AssetPreferences>().Tags, ElementsAre("Allow-Alliances", "debug"));
}

}  // namespace
}  // namespace game
