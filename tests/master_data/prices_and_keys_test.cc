/*
 * Pins down the small calculations around bots, prices, keys and login rewards, each with tables
 * of numbers at the borders where the result changes. The functions take a configuration and a few
 * numbers and keep no state, so each test builds just the settings it needs. Missing things are
 * reported in different ways: a null pointer or an empty optional where callers can expect it, an
 * exception where the configuration or the argument is at fault. Many expectations compare
 * addresses, as the functions return pointers or references into the configuration.
 */
#include <gmock/gmock.h>

#include "master_data/bot_settings.h"
#include "master_data/localized_string.h"
#include "master_data/login_rewards.h"
#include "master_data/reward_keys.h"
#include "master_data/store_prices.h"
#include "master_data/unit_prices.h"
#include "simulation/math/stored_fixed.h"

namespace game {
namespace {

using testing::ThrowsMessage;

TEST(BotSettings, ChooseATierByRating) {
  struct Case {
    std::vector<int32_t> tiers;
    int32_t elo;
    int32_t expected;
  };
  // The order of the list decides, not the highest minimum. With {1000, 0, 2000} a rating of 1500
  // reaches the first two tiers and gets the later one, with 0. A rating that reaches none gets
  // the first tier.
  for (const auto& [tiers, elo, expected] :
       {Case{{0, 1000, 2000}, 999, 0}, Case{{0, 1000, 2000}, 1000, 1000}, Case{{0, 1000, 2000}, 9000, 2000},
        Case{{0, 1000, 2000}, -5, 0}, Case{{1000, 0, 2000}, 1500, 0}, Case{{1000, 0, 2000}, -5, 1000}}) {
    core::BotSettings settings;
    for (const int32_t tier : tiers) settings.add_elotiers()->set_minelo(tier);
    EXPECT_EQ(GetBotEloTier(settings, elo).minelo(), expected) << elo;
  }
}

TEST(BotSettings, ChooseATierByDifficulty) {
  core::BotSettings settings;
  const auto isMissing = ThrowsMessage<std::runtime_error>("[BotSettings] No bot tiers defined in the game-config");
  EXPECT_THAT([&] { GetBotDifficultyTier(settings, 0); }, isMissing);
  EXPECT_THAT([&] { GetBotEloTier(settings, 0); }, isMissing);
  for (int32_t i = 0; i < 4; ++i) settings.add_difficultytiers()->set_relativeelo(i);
  // The borders fit the difficulty times 4, rounded with halves going to the even number, and held
  // at the last tier: 0.125 gives 0.5 and thus 0, 0.375 gives 1.5 and thus 2, 0.625 gives 2.5 and
  // thus 2, and 0.9 gives 3.6, which would be 4 but ends at 3.
  for (const auto& [difficulty, expected] :
       {std::pair(0.0, 0), {0.125, 0}, {0.13, 1}, {0.37, 1}, {0.375, 2}, {0.625, 2}, {0.63, 3}, {0.9, 3}, {1.0, 3}}) {
    EXPECT_EQ(GetBotDifficultyTier(settings, Fixed(difficulty)).relativeelo(), expected) << difficulty;
  }
  // Only the upper end is held. A negative difficulty is an error of the caller.
  EXPECT_THROW(GetBotDifficultyTier(settings, -1), std::out_of_range);

  settings.add_raritysettings()->set_rarity(core::Rare);
  EXPECT_EQ(&GetUnitRaritySettings(settings, core::Rare), &settings.raritysettings(0));
  EXPECT_THAT([&] { GetUnitRaritySettings(settings, core::Epic); },
              ThrowsMessage<std::runtime_error>("[BotSettings] No settings for rarity: Epic"));
  // A value without a name in the enum appears as a number in the text.
  EXPECT_THAT([&] { GetUnitRaritySettings(settings, static_cast<core::RarityType>(3)); },
              ThrowsMessage<std::runtime_error>("[BotSettings] No settings for rarity: 3"));
}

TEST(UnitPrices, GrowWithEachCopy) {
  core::UnitPurchaseCategory category;
  category.set_baseprice(100);
  struct Case {
    int32_t amount, owned;
    std::optional<int32_t> price;
  };
  // The nth copy costs n times the base price, counting those already owned. Two more after two
  // cost 300 + 400 = 700. For 10000 copies the sum is 5,000,500,000, which doesn't fit into an
  // int32_t, so there is no price. The last case would exceed even 64 bits when multiplied out.
  for (const auto& [amount, owned, price] :
       {Case{1, 0, 100}, Case{3, 0, 600}, Case{2, 2, 700}, Case{2, 3, 900}, Case{0, 5, 0}, Case{10000, 0, std::nullopt},
        Case{INT32_MAX, INT32_MAX, std::nullopt}}) {
    EXPECT_EQ(CalculateStorePrice(category, amount, owned), price) << amount;
  }
}

TEST(UnitPrices, HaveACostForEachLevel) {
  core::UpgradeSettings settings;
  core::UnitUpgradeCategory* category = settings.add_categories();
  category->set_rarity(core::Rare);
  for (int i = 0; i < 3; ++i) category->add_costs();
  // Levels count from 1 and costs from 0. Level 0 and an unknown rarity give null, but a level
  // beyond the last cost throws.
  EXPECT_EQ(GetUpgradeCost(settings, core::Rare, 1), &category->costs(0));
  EXPECT_EQ(GetUpgradeCost(settings, core::Rare, 3), &category->costs(2));
  EXPECT_EQ(GetUpgradeCost(settings, core::Rare, 0), nullptr);
  EXPECT_EQ(GetUpgradeCost(settings, core::Epic, 1), nullptr);
  EXPECT_THROW(GetUpgradeCost(settings, core::Rare, 4), std::out_of_range);
}

SoftCurrencyPacks MakePacks(const std::vector<std::pair<int32_t, int32_t>>& pricesAndAmounts) {
  SoftCurrencyPacks packs;
  for (const auto& [price, amount] : pricesAndAmounts) {
    dtos::store::SCInAppPurchase* pack = packs.Add();
    pack->set_hccost(price);
    pack->set_scamount(amount);
  }
  return packs;
}

TEST(StorePrices, ChooseThePackThatFitsBest) {
  const SoftCurrencyPacks packs = MakePacks({{60, 1000}, {50, 3000}, {70, 2000}, {90, 3000}});
  // Of the packs with enough gold the cheapest wins, not the smallest: even for 1 gold that is the
  // one for 50, since the pack with 1000 costs 60. If none is enough, as for 3001, it is one with
  // the most gold.
  for (const auto& [required, expected] : {std::pair(1, 1), {1500, 1}, {3000, 1}, {3001, 1}}) {
    EXPECT_EQ(GetCheapestPack(packs, required), &packs[expected]) << required;
  }
  HardCurrencyPacks gems;
  for (const int32_t amount : {100, 500, 300, 300, 500}) gems.Add()->set_hcamount(amount);
  // These packs have no price here, so the smallest one that is enough wins: 300 for 250, and the
  // first of two equal ones. For 501 none is enough, and the first of the largest is taken.
  for (const auto& [required, expected] : {std::pair(250, 2), {100, 0}, {301, 1}, {501, 1}}) {
    EXPECT_EQ(GetCheapestPack(gems, required), &gems[expected]) << required;
  }
  EXPECT_EQ(GetCheapestPack(HardCurrencyPacks(), 1), nullptr);
}

TEST(StorePrices, NoWayOfBuyingGoldIsCheaperThanThePacks) {
  const SoftCurrencyPacks packs = MakePacks({{60, 1000}, {140, 2500}, {320, 6000}, {750, 15000}});
  int32_t last = 0;
  // Goes on past the largest pack, to cover the amounts beyond the table too.
  for (int32_t amount = 1; amount <= 20000; ++amount) {
    const int32_t price = GetHardCurrencyPrice(packs, amount).value();
    EXPECT_GE(price, last) << amount;
    // The last pack has the best rate, 750 / 15000 = 0.05. Multiplying crosswise compares the
    // rates without the loss of a division.
    EXPECT_GE(int64_t{price} * 15000, int64_t{amount} * 750) << amount;
    last = price;
  }
  // At the first pack's rate of 0.06, 1 gold would cost 0.06 and 17 would cost 1.02; both are
  // rounded up. The amount of a pack costs just what the pack does, and 30000 go on at the rate of
  // the largest one: 30000 * 0.05 = 1500.
  for (const auto& [amount, price] : {std::pair(1, 1), {17, 2}, {1000, 60}, {1001, 60}, {2500, 140}, {30000, 1500}}) {
    EXPECT_EQ(GetHardCurrencyPrice(packs, amount), price);
  }
  EXPECT_EQ(GetHardCurrencyPrice(packs, 0), std::nullopt);
  EXPECT_EQ(GetHardCurrencyPrice(packs, -5), std::nullopt);
  EXPECT_EQ(GetHardCurrencyPrice(SoftCurrencyPacks(), 1), std::nullopt);
  // The price would be 1000 times INT32_MAX, which an int32_t can't hold.
  EXPECT_EQ(GetHardCurrencyPrice(MakePacks({{1000, 1}}), INT32_MAX), std::nullopt);
}

TEST(RewardKeys, ComeFromArenasCampaignsAndEvents) {
  core::KeysConfig config;
  const auto add = [&](const char* id, core::KeyType type, int32_t arena) {
    core::GachaKey* key = config.add_keys();
    key->set_id(id);
    key->set_type(type);
    key->set_arena(arena);
    key->set_event(-1);
  };
  add("first", core::Beta, 0);
  add("second", core::Beta, 2);
  add("second", core::Free, -1);
  // Two keys have this id, and the first one counts.
  EXPECT_EQ(GetKey(config, "second"), &config.keys(1));
  EXPECT_EQ(GetKey(config, "third"), nullptr);
  EXPECT_EQ(FindArenaKey(config, 2, core::Beta), &config.keys(1));
  // The third key is Free and has arena -1, but -1 means that it comes from no arena, so it must
  // not match a search for -1.
  EXPECT_EQ(FindArenaKey(config, -1, core::Free), nullptr);
  // The campaign was never set and is 0, which is a valid source just like arena 0. Only negative
  // numbers rule a source out.
  EXPECT_TRUE(IsPvP(config.keys(0)) && IsPvE(config.keys(0)) && !IsEvent(config.keys(0)));

  core::GachaKey key;
  for (const auto& [rarity, count] : {std::pair(core::Rare, 2), {core::Common, 5}, {core::Rare, 1}}) {
    key.add_unitrewards()->set_rarity(rarity);
    key.mutable_unitrewards()->rbegin()->set_mininstancecount(count);
  }
  // Adds up the entries of the rarity, 2 + 1, and leaves out the 5 common ones.
  EXPECT_EQ(GetMinRewardUnitsFromRarity(key, core::Rare), 3);
}

TEST(RewardKeys, GrowWithThePlayer) {
  core::KeysConfig config;
  for (const auto& [campaign, arena] : {std::pair(1, -1), {2, -1}, {-1, 1}, {-1, 3}, {1, 1}, {2, 1}}) {
    core::GachaKey* key = config.add_keys();
    // Keys with both a campaign and an arena are Free, the others Beta. The indexes expected below
    // are thus 0 to 3 for Beta and 4 and 5 for Free.
    key->set_type(campaign > 0 && arena > 0 ? core::Free : core::Beta);
    key->set_campaign(campaign);
    key->set_arena(arena);
    key->set_event(-1);
  }
  struct Case {
    core::KeyType type;
    int32_t campaign, arena;
    int expected;
  };
  // The newest key is the last one that the player has reached: campaign 5 gives the key of
  // campaign 2, and arena 2 that of arena 1, as the next needs arena 3. A key with both sources
  // needs both to be reached, so the last case finds none.
  for (const auto& [type, campaign, arena, expected] :
       {Case{core::Beta, 0, -1, -1}, Case{core::Beta, 1, -1, 0}, Case{core::Beta, 5, -1, 1}, Case{core::Beta, -1, 2, 2},
        Case{core::Beta, -1, 3, 3}, Case{core::Free, 1, 3, 4}, Case{core::Free, 2, 1, 5},
        Case{core::Free, 2, -1, -1}}) {
    const core::GachaKey* key = FindNewestKey(config, type, campaign, arena);
    EXPECT_EQ(key, expected < 0 ? nullptr : &config.keys(expected)) << campaign << ", " << arena;
  }
}

TEST(LoginRewards, RepeatTheirLastPart) {
  client::LoginRewardsConfig config;
  // Without rewards there is nothing to repeat, so the result is empty.
  EXPECT_FALSE(GetReward(config, 0).has_value());
  for (int32_t i = 0; i < 7; ++i) config.add_loginrewards()->set_softcurrency(i);
  // The first seven days go through the list once. Afterwards only the part from the offset on
  // repeats: with offset 3 four rewards are left, so day 7 starts again at 3, and day 11 gives 3 +
  // (11 - 7) % 4 = 3.
  for (const auto& [offset, day, expected] :
       {std::tuple(0, 9, 2), {3, 2, 2}, {3, 6, 6}, {3, 7, 3}, {3, 11, 3}, {5, 0, 0}, {5, 7, 5}, {6, 1'000'000, 6}}) {
    config.set_rewardcycleoffset(offset);
    const client::LoginReward reward = *GetReward(config, day);
    // The day in the reward counts from 1 and keeps growing; it isn't the place in the list.
    EXPECT_EQ(std::pair(reward.softcurrency(), reward.day()), std::pair(expected, day + 1)) << offset;
  }
}

TEST(RewardKeys, HaveFiveTiers) {
  for (const auto& [type, tier] : {std::pair(core::Alpha, 1), {core::Delta, 4}, {core::Omega, 5}}) {
    EXPECT_EQ(KeyTypeToTier(type), tier);
    EXPECT_EQ(TierToKeyType(tier), type);
  }
  // Numbers that aren't exactly one of the five types give tier 0, and tiers outside 1 to 5 give
  // None, instead of an error.
  for (const int type : {0, 3, 16, 32, 128}) EXPECT_EQ(KeyTypeToTier(static_cast<core::KeyType>(type)), 0);
  for (const int tier : {-1, 0, 6}) EXPECT_EQ(TierToKeyType(tier), core::None);
}

TEST(LocalizedString, IsStoredWithItsVariables) {
  // One variable has the flag and the other hasn't, so a conversion that lost it or set it for
  // both would be noticed.
  const LocalizedString text{"greeting", {{"NAME", "Ada", false}, {"TITLE", "title_queen", true}}};
  EXPECT_EQ(ToLocalizedString(ToStored(text)), text);
}

}  // namespace
}  // namespace game
