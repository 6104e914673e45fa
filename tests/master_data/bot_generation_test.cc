/*
 * Shows that a seed and the human players alone decide which bots a match gets, and that the tiers
 * in the settings bound their difficulty, levels and rating. The fixture builds a library and
 * settings with few units and round numbers, so that the expected army can be worked out by hand.
 * Generate runs the real generator on them; tests that need other settings change settings_ before
 * they call it. The central test makes the same draws from an RNG of its own and compares the
 * results.
 */
#include "master_data/bot_generation.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <set>

#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/entity_library.h"
#include "simulation/math/stored_fixed.h"
#include "tests/simulation/match/duel.h"

namespace game {
namespace {

/// Two units of each type in each of three houses. Those of Rage are rare and end at level 4.
class BotGenerationTest : public testing::Test {
 protected:
  BotGenerationTest() {
    core::EntityLibrary stored = Duel().Blueprints;
    *stored.add_sentities() = Deployable(StoredEntity("pylon", core::PylonComponent()), 1, 1);
    core::BotEloTier* tier = settings_.add_elotiers();
    for (const core::House house : {core::Rage, core::Will, core::Spirit}) {
      tier->add_allowedhouses(house);
      core::HouseMemberComponent member;
      member.set_shouse(house);
      core::RarityComponent rarity;
      rarity.set_srarity(house == core::Rage ? core::Rare : core::Common);
      core::UpgradableComponent levels;
      levels.set_smaxlevel(house == core::Rage ? 4 : 9);
      for (const char* base : {"king", "archer", "pylon", "catapult"}) {
        for (const int copy : {1, 2}) {
          // Gives ids such as "Rage_king1", 24 in all: three houses, four bases and two copies.
          // The stored entity takes its id from the entry just added, so pool and library can't
          // differ.
          tier->add_sunitpool(fmt::format("{}_{}{}", core::House_Name(house), base, copy));
          *stored.add_sentities() = StoredEntity(*tier->sunitpool().rbegin(), InstanceOf(base), member, rarity, levels);
        }
      }
    }
    // The library is built from the finished list, which is why it is an optional that stays empty
    // until here.
    library_.emplace(stored);
    tier->set_minunitlevel(2);
    *tier->mutable_maxdifficulty() = ToStored(Fixed::Half);
    *tier->mutable_maxchanceforextralevel() = ToStored(Fixed::Half);
    // The first difficulty tier takes 100 off the human's rating and adds no levels. The second
    // keeps the rating, and its chance of 1 comes out as 1/2 because of the maximum set above.
    settings_.add_difficultytiers()->set_relativeelo(-100);
    *settings_.add_difficultytiers()->mutable_chanceforextralevel() = ToStored(1);
    settings_.add_raritysettings()->set_rarity(core::Common);
    settings_.add_raritysettings()->set_rarity(core::Rare);
    // Index 1 is Rare, thus the units of Rage. They would get to level 3 + 2 = 5, but end at 4,
    // with or without a further level.
    settings_.mutable_raritysettings(1)->set_extraunitlevels(2);
  }

  // The player count includes the human, so 2 gives one bot and 4 give three.
  std::vector<GeneratedBot> Generate(int32_t seed, int32_t playerCount = 2, bool isRanked = true) const {
    core::ZozizPlayer human = Duel::Player("human", {"king", "archer"});
    human.set_playerelo(40);
    human.mutable_army()->mutable_units(0)->set_level(6);  // an average of 3
    return BotGeneration::GenerateBots(seed, playerCount, *library_, std::array{human}, settings_, isRanked);
  }

  core::BotSettings settings_;
  std::optional<EntityLibrary> library_;
};

// Old records must get their bots again. This follows the draws one by one.
TEST_F(BotGenerationTest, DrawsInAFixedOrder) {
  for (int32_t seed = 0; seed < 20; ++seed) {
    RNG random(seed);
    // The difficulty is drawn before the id. Capping it at 1/2 can't change the choice of the
    // tier, as the border between the two lies at 1/4.
    const Fixed difficulty = random.Value();
    const bool isEasy = difficulty < Fixed(1) / 4;
    const std::string id = fmt::format("bot_{}", random.Value().RawValue);
    // The candidates must be in the order in which the fixture allows the houses, or the same draw
    // would pick another one. Spirit goes with either of the others, but Rage and Will don't go
    // together.
    const core::House primary = RNGUtils::PickRandom(random, std::vector{core::Rage, core::Will, core::Spirit});
    const core::House secondary = RNGUtils::PickRandom(
        random, primary == core::Spirit ? std::vector{core::Rage, core::Will} : std::vector{core::Spirit});
    std::vector<std::string> pool(settings_.elotiers(0).sunitpool().begin(), settings_.elotiers(0).sunitpool().end());
    // The whole pool is shuffled before units of other houses are left out. Filtering first would
    // shuffle a shorter list and end in another order.
    RNGUtils::Shuffle(random, pool);
    std::vector<std::pair<std::string, int32_t>> expected;
    for (const char* base : {"king", "archer", "pylon", "catapult"}) {
      int left = 2;
      for (const std::string& unit : pool) {
        const core::House house = GetHouse(library_->Get(unit));
        // The countdown has to stand last, so that only units that fit the slot and the houses use
        // it up. Each base has four such units, and the first two in the shuffled pool are taken.
        if (unit.find(base) == std::string::npos || (house != primary && house != secondary) || left-- <= 0) continue;
        // The draw stands to the left of && so that it is made for easy bots too. Otherwise the
        // draws for the units after it would shift.
        const bool isBoosted = random.Value() < Fixed::Half && !isEasy;
        expected.emplace_back(unit, house == core::Rage || isBoosted ? 4 : 3);
      }
    }

    const GeneratedBot bot = Generate(seed).at(0);
    std::vector<std::pair<std::string, int32_t>> army;
    for (const core::PlayableUnit& unit : bot.Player.army().units()) army.emplace_back(unit.id(), unit.level());
    EXPECT_EQ(army, expected) << seed;
    EXPECT_EQ(bot.Player.playerid(), id);
    // For an easy bot 40 - 100 would be -60, but the rating doesn't fall below 0.
    EXPECT_EQ(bot.Player.playerelo(), isEasy ? 0 : 40);
    EXPECT_EQ(bot.Difficulty, Fixed::Min(difficulty, Fixed::Half));
  }
}

TEST_F(BotGenerationTest, SeveralBotsHaveDifferentIds) {
  for (const int32_t seed : {-1, 5, std::numeric_limits<int32_t>::max()}) {
    std::set<std::string> ids;
    for (const GeneratedBot& bot : Generate(seed, 4)) ids.insert(bot.Player.playerid());
    EXPECT_EQ(ids.size(), 3);
    // The bot of a match for two is also among those of a match for four with the same seed.
    EXPECT_TRUE(ids.contains(Generate(seed).at(0).Player.playerid()));
  }
}

TEST_F(BotGenerationTest, OnlyRankedMatchesGoByTheRating) {
  core::BotEloTier* beginners = settings_.add_elotiers();
  *beginners = settings_.elotiers(0);
  // Both tiers now begin at the same rating. The ranked match takes the later one, whose maximum
  // difficulty is 0 once cleared; a difficulty above 0 can only come from the first.
  beginners->clear_maxdifficulty();
  for (const int32_t seed : {1, 2, 3}) {
    EXPECT_EQ(Generate(seed).at(0).Difficulty, 0);
    EXPECT_GT(Generate(seed, 2, false).at(0).Difficulty, 0);
  }
}

TEST_F(BotGenerationTest, ThrowsIfThePoolHasNoUnitForASlot) {
  // The pool stays full. Without allowed houses both houses of the army are NoHouse, and no unit
  // belongs to that.
  settings_.mutable_elotiers(0)->clear_allowedhouses();
  EXPECT_THAT([&] { Generate(1); },
              testing::ThrowsMessage<std::runtime_error>("[ArmyGeneration] No unit found that matches criteria, "
                                                         "primary-house: NoHouse, secondary-house: NoHouse"));
}

}  // namespace
}  // namespace game
