/*
 * Runs units from the real data through the combat tests, and checks the times and damage they
 * measure as well as the scores and tables built from such results. The fixture's Run finds a unit
 * by its id and converts the fixed-point result to a double for the matchers. Positions replaces
 * the fight with an index in a list, so that scores can be checked against known values.
 */
#include <gmock/gmock.h>

#include <algorithm>

#include "balance/combat_simulator.h"
#include "tests/balance/real_data.h"

namespace game {
namespace {

using testing::DoubleNear;
using testing::ElementsAre;

class CombatTest : public testing::Test {
 protected:
  static std::shared_ptr<Entity> Dummy(Fixed health, bool isGate = false) {
    return CombatTestUtils::CreateTargetDummy(health, Fixed(0.25), true, false, isGate, !isGate);
  }
  static double Run(const ICombatTest& test, const std::string& unit) {
    return static_cast<double>(test.RunTest(RealData().Blueprints().Get(unit), 1));
  }
};

TEST_F(CombatTest, KillingEndsWithTheLastDummyOrAfter99Seconds) {
  // The dummies stand 16 metres apart, one on each side.
  const KillCombatTest test("", "", RealData(), {{Dummy(200), {-8, 0, 8}}, {Dummy(200), {8, 0, 8}}});
  // Its shots hit one dummy at a time, so it is aimed twice.
  EXPECT_GT(Run(test, "trebuchet"), 5);
  EXPECT_LT(Run(test, "trebuchet"), 60);
  // The monks don't finish the dummies, so their result is the time limit.
  EXPECT_EQ(Run(test, "monks"), 99);
}

TEST_F(CombatTest, SurvivingDependsOnTheAttackersLevel) {
  const auto survive = [](int32_t level) {
    return Run(SurviveCombatTest("", "", RealData(), {{"berserker", level, {0, 0, 2}}}), "shieldmen");
  };
  // A stronger attacker needs less time to kill, so the survival time falls as its level rises.
  EXPECT_GT(survive(1), survive(5));
  EXPECT_EQ(Run(SurviveCombatTest("", "", RealData(), {{"nobody", 1, {}}}), "shieldmen"), 99);
}

TEST_F(CombatTest, SpeedIsTheTimeToTheFirstHit) {
  const SpeedCombatTest test("", RealData(), Dummy(9999));
  // 28 / 3 is about 9.33, so results from about 8.33 to 10.33 seconds pass.
  EXPECT_THAT(Run(test, "raiders"), DoubleNear(28 / 3.0, 1));  // 3 metres a second
  // The monks never hit, and get the limit of 30 seconds instead.
  EXPECT_EQ(Run(test, "monks"), 30);
}

TEST_F(CombatTest, DamageIsCountedAgainstArmor) {
  // The product is 90, so results from 80 to 100 pass.
  EXPECT_THAT(Run(DpsCombatTest("", RealData(), Dummy(9999)), "raiders"), DoubleNear(5 * 24 * 0.75, 10));
  EXPECT_GT(Run(DpsCombatTest("", RealData(), Dummy(9999, true)), "battering_ram"), 0);
}

TEST_F(CombatTest, RefusesFramesWithoutDuration) {
  GameData data;
  // The constructor itself has to throw, as no fight is run here.
  EXPECT_THROW(SpeedCombatTest("", BattleData(std::move(data)), Dummy(1)), std::invalid_argument);
}

/// Gives each unit the position of its id in a list.
class Positions final : public ICombatTest {
 public:
  Positions(CombatTestType type, std::vector<std::string> ids)
      : ICombatTest("positions", "", type, "", RealData()), ids_(std::move(ids)) {}
  Fixed RunTest(const Entity* unit, int32_t) const override {
    // An id that isn't in the list gives the list's size, because find then returns the end.
    return static_cast<int32_t>(std::ranges::find(ids_, unit->UID()) - ids_.begin());
  }

 private:
  std::vector<std::string> ids_;
};

TEST(CombatSimulator, ScoresFromTheWorstToTheBest) {
  const std::vector<std::string> ids = {"wolves", "judge", "monks"};
  const auto score = [&](CombatTestType type, std::vector<std::string> order) {
    std::vector<const Entity*> units;
    // The units are in the same order for each call. Only the values that Positions gives them
    // change.
    for (const std::string& id : ids) units.push_back(RealData().Blueprints().Get(id));
    std::vector<double> scores;
    for (const auto& data : CombatTestGroup::RunTest(Positions(type, std::move(order)), units, 1, 1).TestData) {
      scores.push_back(static_cast<double>(data.ScoreValue));
    }
    return scores;
  };
  // The values are 0, 1 and 2, which scale to 0, 0.5 and 1. If lower is better, the scale is
  // turned round.
  EXPECT_THAT(score(CombatTestType::HigherBetter, ids), ElementsAre(0, 0.5, 1));
  EXPECT_THAT(score(CombatTestType::LowerBetter, ids), ElementsAre(1, 0.5, 0));
  // With an empty list each unit gets the value 0, so there is no range to scale by.
  EXPECT_THAT(score(CombatTestType::LowerBetter, {}), ElementsAre(0, 0, 0)) << "none is better than the others";
}

TEST(CombatSimulatorThreads, GiveTheSameTableEachTime) {
  // The two simulators differ only in the last argument, 1 against 3.
  const CombatSimulator alone(RealData(), 2, 1);
  const CombatSimulator together(RealData(), 2, 3);
  // Without units the loops below would compare nothing, and the test would pass.
  EXPECT_THAT(alone.Units(), testing::Not(testing::IsEmpty()));
  for (size_t group = 0; group < alone.Groups().size(); ++group) {
    for (size_t test = 0; test < alone.Groups()[group].Results().size(); ++test) {
      for (size_t unit = 0; unit < alone.Units().size(); ++unit) {
        const auto valueOf = [&](const CombatSimulator& simulator) {
          return simulator.Groups()[group].Results()[test].TestData[unit].AbsoluteValue;
        };
        EXPECT_EQ(valueOf(alone), valueOf(together)) << alone.Units()[unit]->UID();
      }
    }
  }
}

}  // namespace
}  // namespace game
