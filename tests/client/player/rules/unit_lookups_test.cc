#include "client/player/units/unit_lookups.h"

#include "client/player/campaigns/cached_data_service.h"
#include "simulation/entities/entity_extensions.h"
#include "tests/client/player/offline_player.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::Pointee;

class UnitLookupsTest : public OfflinePlayerTest {
 protected:
  void SetUp() override { LoadGameData(); }

  const core::UpgradeSettings prices_ = server::SmallGame().game.unitupgrades();
};

// The knight has three levels. The upgrades cost 5 and 10 experience, and the second also 3 sparks.
TEST_F(UnitLookupsTest, CountsTheUpgradesThatExperienceAndCatalystsPayFor) {
  const std::pair<const char*, int> CASES[] = {
      {"[]", 0},
      {"{id: knight, level: 1, xp: 4}", 0},
      {"{id: knight, level: 1, xp: 99}", 1},
      {"{id: spark, xp: 2}", 1},
      {"{id: spark, xp: 3}", 2},
      {"{id: knight, level: 1, xp: 14}", 1},
      {"{id: knight, level: 1, xp: 15}", 2},
      {"{id: knight, level: 3, xp: 99}", 0},
  };
  for (const auto& [units, count] : CASES) {
    PushUnits(units);
    EXPECT_EQ(GetAvailableUpgradesCount(Blueprint("knight"), prices_), count) << units;
  }
}

TEST_F(UnitLookupsTest, CatalystsAddUpAndThePriceListMayEndEarly) {
  const EntityLibrary library(server::FromYaml<core::EntityLibrary>(R"(sEntities:
    - {uID: spark, sComponents: {CatalystComponent: {sCatalystOwner: monk}}}
    - uID: monk
      sComponents:
        RarityComponent: {sRarity: Rare}
        UpgradableComponent: {sMaxLevel: 9}
        RankUpComponent:
          sRequirements: [{sUnitLevel: 1, sCatalystType: spark, sCatalystCount: 2},
                          {sUnitLevel: 2, sCatalystType: spark, sCatalystCount: 2}])"));
  const Entity* monk = library.Get("monk");
  PushUnits("[{id: monk, level: 1, xp: 999}, {id: spark, xp: 3}]");
  EXPECT_EQ(GetAvailableUpgradesCount(monk, prices_), 1);
  PushUnits("{id: spark, xp: 4}");
  EXPECT_EQ(GetAvailableUpgradesCount(monk, prices_), 3);
  EXPECT_THAT([&] { GetUpgradeXpCost(monk, prices_, 4); },
              testing::ThrowsMessage<std::invalid_argument>("Unable to get cost for rarity Rare with level 4."));
  EXPECT_EQ(GetRankUpRequirementForRank(monk, 0)->sunitlevel(), 1);
  EXPECT_EQ(GetRankUpRequirementForRank(monk, 7)->sunitlevel(), 2);
  EXPECT_EQ(GetRankUpRequirementForRank(library.Get("spark"), 0), nullptr);
}

TEST_F(UnitLookupsTest, LevelRankAndPriceFollowThePlayersUnit) {
  const Entity* knight = Blueprint("knight");
  const auto describe = [&] {
    return fmt::format("{} {} {} {} {}", GetLevel(knight), GetRank(knight), RequiresRankUp(knight),
                       GetUpgradeXpCost(knight, prices_), GetUpgradeCurrencyCost(knight, prices_));
  };
  EXPECT_EQ(describe(), "1 0 false 5 60");
  PushUnits("{id: knight, level: 2}");
  EXPECT_EQ(describe(), "2 0 true 10 300");
  PushUnits("{id: knight, level: 3}");
  EXPECT_EQ(describe(), "3 1 false 1 0");

  const std::unique_ptr<Entity> opponent = knight->Clone("knight");
  SetRuntimeLevel(opponent.get(), 2);
  EXPECT_EQ(GetLevel(opponent.get()), 2);
}

TEST_F(UnitLookupsTest, AUnitIsInThePoolOnceItsPlaceIsReached) {
  const auto describe = [] {
    std::string text;
    for (const char* id : {"queen", "shrine", "mortar", "witch"}) {
      text += "-LPO"[static_cast<int>(GetUnitAvailabillity(Blueprint(id)))];
    }
    return text;
  };
  Push<dtos::league::Player>(msgtypes::LeaguePlayerData, "arena: 1");
  EXPECT_EQ(describe(), "-LLL");
  PushCampaigns("{id: 0}");
  EXPECT_EQ(describe(), "-PLL");
  PushCampaigns("[{id: 0}, {id: 1}]");
  EXPECT_EQ(describe(), "-PPL");
  Push<dtos::league::Player>(msgtypes::LeaguePlayerData, "arena: 2");
  PushUnits("[{id: queen}, {id: shrine}]");
  EXPECT_EQ(describe(), "OOPP");
  EXPECT_FALSE(HasBeenReached({CampaignType::PVEEventCampaign, 0}));
}

TEST_F(UnitLookupsTest, ChaptersOpenWithTheRanksAndThenWithTheLevels) {
  const EntityLibrary library(server::FromYaml<core::EntityLibrary>(R"(sEntities:
    - {uID: a, sComponents: {UpgradableComponent: {sMaxLevel: 3}}}
    - uID: b
      sComponents: {UpgradableComponent: {sMaxLevel: 9}, RankUpComponent: {sRequirements: [{sUnitLevel: 2}, {sUnitLevel: 5}]}})"));
  const auto levels = [&](const char* id) {
    std::vector<int32_t> opening;
    for (int32_t chapter = 0; chapter < 5; ++chapter) opening.push_back(GetLoreChapterLevel(library.Get(id), chapter));
    return opening;
  };
  EXPECT_THAT(levels("a"), testing::ElementsAre(1, 2, 3, 3, 3));
  EXPECT_THAT(levels("b"), testing::ElementsAre(1, 3, 6, 7, 8));
}

TEST_F(UnitLookupsTest, FindsTheTermsOfLoreAndPlaces) {
  app_->GetTranslations().ImportCsv(
      "Key,English [en]\nLore/knight_lore_0_text,a\nLore/knight_lore_1_text,b\nLore/knight_lore_3_text,d\n", "lore");
  const EntityLibrary library(server::FromYaml<core::EntityLibrary>(R"(sEntities:
    - {uID: a, sComponents: {NameComponent: {sName: Units/Hero_Knight_name}}}
    - {uID: b, sComponents: {NameComponent: {sName: Old_Units/Archer_name}}})"));
  EXPECT_EQ(GetLoreChaptersCount(library.Get("a")), 2);
  EXPECT_EQ(GetLoreChaptersUnlocked(library.Get("a")), 2);
  EXPECT_EQ(GetLorePath(library.Get("b")), "Lore/archer_lore_");
  EXPECT_EQ(GetLoreChaptersCount(Blueprint("stone")), 0);

  app_->GetTranslations().ImportCsv(ReadFile(BuildFolder() / "content/localization.csv"), "game");
  EXPECT_EQ((UnlockLocation{CampaignType::PVPArena, 1200}.ToString()), "Arena 1,200");
  EXPECT_EQ((UnlockLocation{CampaignType::PVECampaign, 2}.ToString()), "Chapter 2");
  EXPECT_EQ((UnlockLocation{CampaignType::PVECampaign, 0}.GetName().Term), "campaign_0_title_short");
  EXPECT_EQ((UnlockLocation{CampaignType::PVEEventCampaign, 5}.GetName().Term), "event_5_title");
}

TEST(UnitSourcesTest, HousesAddUpAlongCampaignsButNotAlongEvents) {
  const auto awarding = [](int id, const char* unit) {
    return fmt::format(
        "{{id: {}, difficulties: [{{sieges: [{{}}, {{}}]}}, {{sieges: {{firstTimeRewards: "
        "{{sRewardUnitTable: {{key: {}, value: 1}}}}}}}}]}}",
        id, unit);
  };
  const auto campaigns = server::FromYaml<core::CampaignLibrary>(fmt::format(
      "pveCampaigns: [{}, {}]\npveEvents: [{}, {}, {}]\n"
      "pvpArenas: {{id: 1, rewards: {{sRewardUnitTable: [{{key: witch, value: 1}}, {{key: totem, value: 1}}]}}}}",
      awarding(1, "queen"), awarding(3, "witch"), awarding(1, "totem"), awarding(2, "witch"), awarding(3, "lost")));
  const auto blueprints = std::make_shared<EntityLibrary>(server::SmallGame().entities);
  const UnitSources sources(campaigns, blueprints);

  using enum CampaignType;
  EXPECT_THAT(sources.GetHousesAwarded(PVECampaign, 1), Pointee(ElementsAre(core::Rage)));
  EXPECT_THAT(sources.GetHousesAwarded(PVECampaign, 3), Pointee(ElementsAre(core::Rage, core::Will)));
  EXPECT_THAT(sources.GetHousesAwarded(PVEEventCampaign, 2), Pointee(ElementsAre(core::Will)));
  EXPECT_THAT(sources.GetUnitsUnlocked(PVECampaign, 3), Pointee(ElementsAre(blueprints->Get("witch"))));
  EXPECT_THAT(sources.GetUnitsUnlocked(PVEEventCampaign, 3), Pointee(testing::IsEmpty()));
  EXPECT_EQ(sources.GetUnitsUnlocked(PVECampaign, 2), nullptr);
  EXPECT_EQ(sources.GetUnitUnlockLocation("witch"), (UnlockLocation{PVECampaign, 3}));
  EXPECT_EQ(sources.GetUnitUnlockLocation("totem"), (UnlockLocation{PVPArena, 1}));
  EXPECT_EQ(sources.GetCampaignCount(PVEEventCampaign), 3);
  EXPECT_EQ(sources.GetZozizCount(PVECampaign), 6);
  EXPECT_THAT(sources.GetUnitIdsForHouse(core::Rage), Pointee(ElementsAre("queen", "totem")));
  EXPECT_EQ(sources.GetHouseForUnitId("witch"), core::Will);
  EXPECT_EQ(sources.GetHouseForUnitId("knight"), core::NoHouse);
}

}  // namespace
}  // namespace game
