// Forges, the free key and bonus keys.
#include <array>
#include <random>

#include "master_data/campaigns.h"
#include "master_data/key_contents.h"
#include "master_data/reward_keys.h"
#include "protocol/countdowns.h"
#include "server/loot.h"
#include "server/player_keys.h"
#include "simulation/entities/entity_extensions.h"
#include "tests/server/server_fixture.h"

namespace game::server {
namespace {

using dtos::inventory::GachaReward;

const Kinds OPENED = {msgtypes::WalletBalance, msgtypes::Units, msgtypes::Forges, msgtypes::GachaReward};

class KeysTest : public ServerTest {
 protected:
  /// A player with a key in each of two story forges and in the versus forge, and 20 gems.
  TestClient& NewSmith() {
    TestClient& client = NewRankedPlayer();
    Edit(client, [](Account& account) {
      account.mutable_wallet()->set_hard_currency(20);
      account.mutable_forges(0)->set_keyid("iron");
      account.mutable_forges(1)->set_keyid("silver");
      Forge* second = account.add_forges();
      second->set_id("PvE_2");
      second->set_keyid("iron");
    });
    return client;
  }

  /// Without its player, whose connection would be closed for its silence.
  void Pass(TestClient& client, UtcTime::duration time) {
    Server.Step(time);
    Reconnect(client);
  }

  template <class Body>
  static Body ForForge(const std::string& id) {
    return FromYaml<Body>("forgeId: " + id);
  }
  static Kinds Start(TestClient& client, const std::string& forge) {
    return client.Ask(msgtypes::ForgeStart, ForForge<dtos::inventory::ForgeStart>(forge));
  }
  static Kinds Rush(TestClient& client, const std::string& forge) {
    return client.Ask(msgtypes::ForgeFinish, ForForge<dtos::inventory::ForgeFinish>(forge));
  }
  static Kinds Open(TestClient& client, const std::string& forge) {
    return client.Ask(msgtypes::ForgeOpen, ForForge<dtos::inventory::ForgeOpen>(forge));
  }
  static int32_t GetTimeout(const TestClient& client, const std::string& id) {
    const auto forges = client.Last<dtos::inventory::Forges>();
    return std::ranges::find(forges.forges(), id, &dtos::inventory::Forge::id)->timeout();
  }
  static int32_t GetGems(const TestClient& client) {
    return client.Last<dtos::inventory::WalletBalance>().hard_currency();
  }
  static int CountCopies(const GachaReward& reward) {
    int count = 0;
    for (const auto& unit : reward.units()) count += unit.count();
    return count;
  }
};

TEST_F(KeysTest, AKeyIsChargedAndOpened) {
  TestClient& client = NewSmith();
  EXPECT_EQ(Start(client, "PvE_1"), Kinds{msgtypes::Forges});
  EXPECT_EQ(GetTimeout(client, "PvE_1"), 600);
  EXPECT_EQ(GetTimeout(client, "PvE_2"), -1);
  Start(client, "PvP_1");
  EXPECT_EQ(GetTimeout(client, "PvP_1"), 60);

  // Second taps, a second key of the same kind, and a clock that is a few seconds ahead.
  Pass(client, 597s);
  const Kinds state = {msgtypes::Forges};
  ExpectUnchanged(client, msgtypes::ForgeStart, ForForge<dtos::inventory::ForgeStart>("PvE_1"), state);
  ExpectUnchanged(client, msgtypes::ForgeStart, ForForge<dtos::inventory::ForgeStart>("PvE_2"), state);
  ExpectUnchanged(client, msgtypes::ForgeOpen, ForForge<dtos::inventory::ForgeOpen>("PvE_1"), state);
  ExpectUnchanged(client, msgtypes::ForgeOpen, ForForge<dtos::inventory::ForgeOpen>("PvE_2"), state);
  EXPECT_LE(GetTimeout(client, "PvE_1"), 3);
  Server.RunFor(std::chrono::seconds(GetTimeout(client, "PvE_1")));

  EXPECT_EQ(Open(client, "PvE_1"), OPENED);
  const auto contents = client.Last<GachaReward>();
  EXPECT_EQ(contents.keyid(), "iron");
  EXPECT_EQ(CountCopies(contents), 4);
  EXPECT_GE(client.GetUnit(contents.units(0).unitid()).xp(), contents.units(0).count());
  ExpectUnchanged(client, msgtypes::ForgeOpen, ForForge<dtos::inventory::ForgeOpen>("PvE_1"), state);
  Start(client, "PvE_2");
  EXPECT_EQ(GetTimeout(client, "PvE_2"), 600);
}

TEST_F(KeysTest, AnswersThatComeAgainHoursLaterDontSetTheClockBack) {
  TestClient& client = NewSmith();
  Start(client, "PvE_1");
  Pass(client, 400s);
  client.AskAgain();
  EXPECT_LE(GetTimeout(client, "PvE_1"), 200);
}

TEST_F(KeysTest, NobodyWaitsForYearsAfterAClockThatWasAhead) {
  constexpr auto YEARS = 1000 * 24h;
  Server.Leap(YEARS);
  Server.Restart();
  TestClient& client = NewSmith();
  Start(client, "PvE_1");
  Open(client, "Free_1");
  client.Ask(msgtypes::ClaimLoginReward, dtos::inventory::ClaimLoginReward());
  client.Ask(msgtypes::LeagueAssign, dtos::league::AssignLeague());
  WinSiege(client, "first");
  Server.Leap(-YEARS);
  Open(client, "PvE_1");
  EXPECT_EQ(GetTimeout(client, "PvE_1"), 600);
  EXPECT_EQ(GetTimeout(client, "Free_1"), 4 * 60 * 60);
  client.Ask(msgtypes::LeagueQuery,
             FromYaml<dtos::league::QueryLeague>("leagueID: " + client.Last<dtos::league::Player>().league()));
  EXPECT_LE(client.Last<dtos::league::Leagues>().list(0).secondsuntilend(), 24 * 60 * 60);
  Server.Restart();
  Reconnect(client);
  EXPECT_TRUE(client.Last<dtos::inventory::LoginRewarded>().rewarded());
  EXPECT_LE(client.Last<dtos::store::UnitOffer>().secondsremaining(), 24 * 60 * 60);
  EXPECT_EQ(WinSiege(client, "second").back(), msgtypes::PlayReward);
  Edit(client, [&](Account& account) {
    account.mutable_bonuskeys(0)->set_restsuntil(ToEpochSeconds(Server.Now() + YEARS));
    account.set_rankedwinspaiduntil((Server.Now() + YEARS).time_since_epoch() / 1ms);
  });
  EXPECT_LE(client.Last<dtos::inventory::ProgressKeys>().progresskeys(0).cooldown(), 24 * 60 * 60);
  EXPECT_EQ(AccountOf(client).rankedwinspaiduntil(), 0);
}

TEST_F(KeysTest, TwoDevicesOpenAKeyOnce) {
  TestClient& first = NewSmith();
  Rush(first, "PvE_1");
  TestClient& second = Connect();
  second.Token = first.Token;
  first.Send(msgtypes::ForgeOpen, ForForge<dtos::inventory::ForgeOpen>("PvE_1"));
  second.LogIn();
  EXPECT_EQ(Open(second, "PvE_1"), Kinds{msgtypes::Forges});
  EXPECT_EQ(Open(second, "Free_1"), OPENED);
  EXPECT_EQ(first.Last<GachaReward>().keyid(), "iron");
}

TEST_F(KeysTest, AKeyFromAnEarlierBuildStillWaits) {
  TestClient& client = NewPlayer();
  Edit(client, [](Account& account) {
    const auto forge = FromYaml<dtos::inventory::Forge>("{id: PvE_1, keyId: iron, timeout: -1}");
    account.mutable_forges(0)->ParseFromString(forge.SerializeAsString());
  });
  EXPECT_EQ(GetTimeout(client, "PvE_1"), -1);
  Start(client, "PvE_1");
  Pass(client, 10min);
  EXPECT_EQ(Open(client, "PvE_1"), OPENED);
}

TEST_F(KeysTest, AKeyThatNewGameDataLacksGivesWayToThePlainestOfItsKind) {
  TestClient& client = NewSmith();
  Edit(client, [](Account& account) {
    for (const int forge : {0, 1}) account.mutable_forges(forge)->set_keyid("lost");
  });
  const auto forges = client.Last<dtos::inventory::Forges>();
  EXPECT_EQ(forges.forges(0).keyid(), "bronze");
  EXPECT_EQ(forges.forges(1).keyid(), "");  // there is no such key for versus
}

TEST_F(KeysTest, ARushCostsTheServersPrice) {
  TestClient& client = NewSmith();
  Start(client, "PvE_1");
  Pass(client, 290s);  // 6 minutes have begun
  EXPECT_EQ(Rush(client, "PvE_1"), (Kinds{msgtypes::WalletBalance, msgtypes::Forges}));
  EXPECT_EQ(GetGems(client), 17);
  EXPECT_EQ(GetTimeout(client, "PvE_1"), 0);
  Rush(client, "PvE_1");
  EXPECT_EQ(GetGems(client), 17);

  Edit(client, [](Account& account) { account.mutable_wallet()->set_hard_currency(4); });
  ExpectUnchanged(client, msgtypes::ForgeFinish, ForForge<dtos::inventory::ForgeFinish>("PvE_2"),
                  {msgtypes::WalletBalance, msgtypes::Forges});
  Edit(client, [](Account& account) { account.mutable_wallet()->set_hard_currency(5); });
  Rush(client, "PvE_2");  // charging hasn't begun
  EXPECT_EQ(GetGems(client), 0);
  EXPECT_EQ(Open(client, "PvE_2"), OPENED);
  ExpectRefused(client, msgtypes::ForgeFinish, ForForge<dtos::inventory::ForgeFinish>("Free_1"), "can't be rushed");
}

TEST_F(KeysTest, TheFreeKeyGrowsWithThePlayer) {
  TestClient& client = NewPlayer();
  EXPECT_EQ(Open(client, "Free_1"), OPENED);
  EXPECT_EQ(client.Last<GachaReward>().keyid(), "gift");
  EXPECT_EQ(client.Last<GachaReward>().source(), dtos::inventory::FreeKey);
  EXPECT_EQ(GetTimeout(client, "Free_1"), 4 * 60 * 60);
  WinSiege(client, "first");
  WinSiege(client, "second");
  EXPECT_EQ(client.Last<dtos::inventory::Forges>().forges(2).keyid(), "rich_gift");
  Pass(client, 4h);
  EXPECT_EQ(Open(client, "Free_1"), OPENED);
  EXPECT_EQ(CountCopies(client.Last<GachaReward>()), 5);
}

TEST_F(KeysTest, WinsFillTheMetersOfBonusKeys) {
  TestClient& client = NewPlayer();
  const auto getStory = [&] { return client.Last<dtos::inventory::ProgressKeys>().progresskeys(0); };
  const auto claim = FromYaml<dtos::inventory::ProgressClaim>("type: Progress_PvE");
  WinSiege(client, "first");
  WinSiege(client, "second");
  EXPECT_EQ(getStory().ShortDebugString(), R"(score: 2 maxScore: 3 keyID: "trophy")");
  ExpectUnchanged(client, msgtypes::ProgressKeyClaim, claim, {msgtypes::ProgressKeys});
  WinSiege(client, "first", 2);
  WinSiege(client, "second", 2);  // one too many

  const Kinds opened = {msgtypes::WalletBalance, msgtypes::Units, msgtypes::ProgressKeys, msgtypes::GachaReward};
  EXPECT_EQ(client.Ask(msgtypes::ProgressKeyClaim, claim), opened);
  EXPECT_EQ(client.Last<GachaReward>().keyid(), "trophy");
  EXPECT_EQ(getStory().ShortDebugString(), R"(maxScore: 3 cooldown: 28800 keyID: "trophy")");

  // It rests, and counts on.
  for (int i = 3; i < 6; ++i) WinSiege(client, i % 2 ? "first" : "second", i);
  EXPECT_EQ(getStory().score(), 3);
  ExpectUnchanged(client, msgtypes::ProgressKeyClaim, claim, {msgtypes::ProgressKeys});
  Pass(client, 8h);
  EXPECT_EQ(client.Ask(msgtypes::ProgressKeyClaim, claim), opened);
  ExpectUnchanged(client, msgtypes::ProgressKeyClaim, claim, {msgtypes::ProgressKeys});
}

const BattleData& RealData() {
  static const BattleData data(ReadGameDataSources(SourceFolder() / "content"));
  return data;
}

TEST_F(KeysTest, UnitsThatTakeNoMoreCopiesStepBack) {
  Account account;
  GiveStartingArmies(account, RealData());
  const auto finish = [&](dtos::inventory::Unit& unit) {
    unit.set_level(GetMaxLevel(RealData().Blueprints().Get(unit.id())));
  };
  finish(*FindUnit(account, "raiders"));
  std::mt19937_64 bits(1);
  Random random(std::ref(bits));
  const core::GachaKey& key = *GetKey(RealData().Data().keys, "training");
  const auto openKey = [&] { return Loot(RealData(), random, account).OpenKey(key, dtos::inventory::PveKey); };
  for (int i = 0; i < 20; ++i) EXPECT_EQ(CountCopies(openKey()), 12);
  EXPECT_EQ(FindUnit(account, "raiders")->xp(), 1);

  for (dtos::inventory::Unit& unit : *account.mutable_units()) finish(unit);
  const Account before = account;
  const GachaReward contents = openKey();
  EXPECT_EQ(CountCopies(contents), 12);                             // what the dialog announces comes true even then
  EXPECT_GT(contents.softcurrency(), key.maxsoftcurrencyreward());  // but the copies become gold
  EXPECT_EQ(account.wallet().soft_currency(), before.wallet().soft_currency() + contents.softcurrency());
  for (int i = 0; i < before.units_size(); ++i) EXPECT_EQ(account.units(i).xp(), before.units(i).xp());
}

TEST_F(KeysTest, NewUnitsComeOneAtATime) {
  Account newcomer;
  GiveStartingArmies(newcomer, RealData());
  std::mt19937_64 bits(1);
  Random random(std::ref(bits));
  const auto countNew = [&](const std::string& key) {
    Account account = newcomer;
    Loot(RealData(), random, account).OpenKey(*GetKey(RealData().Data().keys, key), dtos::inventory::PveKey);
    return account.units_size() - newcomer.units_size();
  };
  EXPECT_EQ(countNew("embers_alpha"), 1);  // of the house that its dialog announces
  AddCopies(newcomer, *RealData().Blueprints().Get("wolves"), 1);
  int found = 0;
  for (int i = 0; i < 100; ++i) {
    EXPECT_EQ(countNew("embers_alpha"), 0);
    const int inBest = countNew("embers_omega");
    EXPECT_LE(inBest, 2);  // a unit and a catalyst
    found += inBest > 1;
  }
  EXPECT_EQ(found, 100);
}

TEST_F(KeysTest, CatalystsAreForTheLowestRankThatLacksThem) {
  const auto key = FromYaml<core::GachaKey>("{campaign: -1, arena: -1, event: -1, catalystChance: Guaranteed}");
  std::mt19937_64 bits(1);
  Random random(std::ref(bits));
  struct Case {
    int32_t level, embers;  // of a berserker, beside a pyromancer who lacks flints at level 4
    const char* expected;
  };
  for (const auto& [level, embers, expected] : {Case{5, 0, "flint"}, Case{4, 10, "flint"}, Case{2, 1, "ember"}}) {
    Account account;
    for (const char* id : {"pyromancer", "berserker", "flint"}) AddCopies(account, *RealData().Blueprints().Get(id), 1);
    FindUnit(account, "pyromancer")->set_level(4);
    FindUnit(account, "berserker")->set_level(level);
    AddCopies(account, *RealData().Blueprints().Get("ember"), embers);
    for (int i = 0; i < 8; ++i) {
      Account player = account;
      const GachaReward contents = Loot(RealData(), random, player).OpenKey(key, dtos::inventory::PveKey);
      EXPECT_EQ(contents.units(0).unitid(), expected) << level;
    }
  }
}

TEST_F(KeysTest, WhatTheDialogAnnouncesComesTrue) {
  const BattleData& data = RealData();
  const auto& blueprints = data.Blueprints();
  Account newcomer;
  GiveStartingArmies(newcomer, data);
  Account veteran = newcomer;
  for (const std::string& id : GetUnlockUnits(data.Data().campaigns)) AddCopies(veteran, *blueprints.Get(id), 1);

  std::mt19937_64 bits(1);
  Random random(std::ref(bits));
  for (const core::GachaKey& key : data.Data().keys.keys()) {
    const std::vector<KeyUnits> origins = GetKeyUnits(key, data.Data().campaigns, blueprints);
    ASSERT_EQ(origins.size(), key.type() == core::Free && key.arena() >= 0 ? 2 : 1) << key.id();
    for (const Account& player : {newcomer, veteran}) {
      int catalysts = 0;
      for (int i = 0; i < 300; ++i) {
        Account account = player;
        const GachaReward reward = Loot(data, random, account).OpenKey(key, dtos::inventory::PveKey);
        std::map<core::RarityType, int> copies;
        std::set<core::House> houses;
        int units = 0;
        for (const dtos::inventory::UnitReward& each : reward.units()) {
          const Entity* unit = blueprints.Get(each.unitid());
          if (IsCatalyst(unit)) {
            catalysts += each.count();
            continue;
          }
          units += each.count();
          copies[GetRarityType(unit)] += each.count();
          houses.insert(GetHouse(unit));
        }
        ASSERT_EQ(units, key.totalunitinstances()) << key.id();
        for (const core::UnitRarityCount& promised : key.unitrewards()) {
          ASSERT_GE(copies[promised.rarity()], promised.mininstancecount()) << key.id();
        }
        ASSERT_TRUE(std::ranges::any_of(origins, [&](const KeyUnits& origin) {
          return std::ranges::includes(origin.Houses, houses);
        })) << key.id();
        ASSERT_TRUE(reward.softcurrency() >= key.minsoftcurrencyreward() &&
                    reward.softcurrency() <= key.maxsoftcurrencyreward() &&
                    reward.hardcurrency() >= key.minhardcurrencyreward() &&
                    reward.hardcurrency() <= key.maxhardcurrencyreward())
            << key.id();
      }
      constexpr std::array EXPECTED = {0, 30, 75, 150, 300};
      EXPECT_NEAR(catalysts, EXPECTED[static_cast<size_t>(key.catalystchance())],
                  key.catalystchance() % core::GachaKey::Guaranteed == 0 ? 0 : 36)
          << key.id();
    }
  }
}

}  // namespace
}  // namespace game::server
