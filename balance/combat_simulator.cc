#include "balance/combat_simulator.h"

#include <algorithm>
#include <numeric>
#include <utility>

#include "balance/parallel.h"
#include "simulation/units/deployment_components.h"

namespace game {
namespace {

constexpr int32_t ATTACKER_LEVEL = 3;

/// Sets the scores so that the value `best` gets 1 and `worst` 0.
void SetScores(CombatTestResult* result, CombatTestType type) {
  if (result->TestData.empty()) return;
  const auto [min, max] = std::ranges::minmax(result->TestData, {}, &CombatTestResult::Data::AbsoluteValue);
  const bool isHigherBetter = type == CombatTestType::HigherBetter;
  const Fixed worst = isHigherBetter ? min.AbsoluteValue : max.AbsoluteValue;
  const Fixed best = isHigherBetter ? max.AbsoluteValue : min.AbsoluteValue;
  for (CombatTestResult::Data& unit : result->TestData) {
    unit.ScoreValue = Fixed::InverseLerp(unit.AbsoluteValue, worst, best);
  }
}

template <class... Tests>
CombatTestGroup MakeGroup(std::string name, Tests... tests) {
  CombatTestGroup::Tests all;
  (all.push_back(std::make_unique<Tests>(std::move(tests))), ...);
  return {std::move(name), std::move(all)};
}

CombatTestGroup MakeSurvivalTests(const BattleData& data) {
  const auto test = [&](const std::string& description, const std::string& attacker,
                        const std::vector<Fixed3>& positions) {
    std::vector<SurviveCombatTest::Target> attackers;
    for (const Fixed3& position : positions) attackers.push_back({attacker, ATTACKER_LEVEL, position});
    return SurviveCombatTest("Survive", description, data, attackers);
  };
  const std::vector<Fixed3> five = {{-1, 0, 2}, {1, 0, 2}, {-2, 0, 4}, {0, 0, 4}, {2, 0, 4}};
  return MakeGroup("survival", test("Berserker lvl-3", "berserker", {{0, 0, 2}}),
                   test("5x Raider lvl-3", "raiders", five), test("5x Crossbowman lvl-3", "crossbowmen", five));
}

CombatTestGroup MakeKillTests(const BattleData& data) {
  const auto test = [&](const std::string& description, Fixed health, bool isBio,
                        const std::vector<Fixed3>& positions) {
    std::vector<KillCombatTest::Target> dummies;
    for (const Fixed3& position : positions) {
      dummies.push_back(
          {CombatTestUtils::CreateTargetDummy(health, Fixed(0.4F), isBio, !isBio, false, true), position});
    }
    return KillCombatTest("Kill", description, data, dummies);
  };
  const std::vector<Fixed3> four = {{-2, 0, 4}, {2, 0, 4}, {-2, 0, 6}, {2, 0, 6}};
  return MakeGroup("kill", test("1 x bio dummy", 2000, true, {{0, 0, 4}}),
                   test("1 x tech dummy", 2000, false, {{0, 0, 4}}), test("4 x bio dummy", 500, true, four),
                   test("4 x tech dummy", 500, false, four));
}

CombatTestGroup MakeSpeedTests(const BattleData& data) {
  return MakeGroup("speed", SpeedCombatTest("Move and Attack", data,
                                            CombatTestUtils::CreateTargetDummy(9999, 0, false, false, false, true)));
}

CombatTestGroup MakeDpsTests(const BattleData& data) {
  const auto test = [&](const std::string& name, float armor, bool isBio, bool isTech, bool isGate) {
    return DpsCombatTest(name, data,
                         CombatTestUtils::CreateTargetDummy(9999, Fixed(armor), isBio, isTech, isGate, false));
  };
  return MakeGroup(
      "dps", test("Dps -> Bio 25% ar", 0.25F, true, false, false), test("Dps -> Bio 60% ar", 0.6F, true, false, false),
      test("Dps -> Tech 25% ar", 0.25F, false, true, false), test("Dps -> Tech 60% ar", 0.6F, false, true, false),
      test("Dps -> Gate 60% ar", 0.6F, false, false, true));
}

}  // namespace

CombatTestResult CombatTestResult::CreateAverage(const std::string& name,
                                                 const std::vector<CombatTestResult>& results) {
  CombatTestResult average{name, "", "%", {}};
  for (const CombatTestResult& result : results) {
    average.TestData.resize(result.TestData.size());
    for (size_t i = 0; i < result.TestData.size(); ++i) {
      average.TestData[i].AbsoluteValue += result.TestData[i].ScoreValue;
    }
  }
  for (Data& unit : average.TestData) unit.AbsoluteValue /= static_cast<int32_t>(results.size());
  SetScores(&average, CombatTestType::HigherBetter);
  return average;
}

void CombatTestGroup::Run(const std::vector<const Entity*>& units, int32_t level, int32_t threads) {
  results_.clear();
  for (const auto& test : tests_) results_.push_back(RunTest(*test, units, level, threads));
  average_ = CombatTestResult::CreateAverage("Score " + name_, results_);
}

CombatTestResult CombatTestGroup::RunTest(const ICombatTest& test, const std::vector<const Entity*>& units,
                                          int32_t level, int32_t threads) {
  CombatTestResult result{test.Name, test.Description, test.DataUnit, {}};
  result.TestData.resize(units.size());
  RunParallel(static_cast<int32_t>(units.size()), threads, [&](int32_t i) {
    const auto unit = static_cast<size_t>(i);
    result.TestData[unit].AbsoluteValue = test.RunTest(units[unit], level);
  });
  SetScores(&result, test.Type);
  return result;
}

CombatSimulator::CombatSimulator(const BattleData& data, int32_t level, int32_t threads) {
  for (const Entity* blueprint : data.Blueprints()) {
    if (blueprint->HasComponent<InventoryUnitComponent>()) units_.push_back(blueprint);
  }
  groups_.push_back(MakeSurvivalTests(data));
  groups_.push_back(MakeKillTests(data));
  groups_.push_back(MakeSpeedTests(data));
  groups_.push_back(MakeDpsTests(data));
  for (CombatTestGroup& group : groups_) group.Run(units_, level, threads);
}

std::vector<CombatTestResult> CombatSimulator::Overview() const {
  std::vector<CombatTestResult> averages;
  for (const CombatTestGroup& group : groups_) {
    if (group.Name() != "dps") averages.push_back(group.Average());
  }
  averages.push_back(CombatTestResult::CreateAverage("total", averages));
  return averages;
}

std::vector<size_t> CombatSimulator::Rank(const CombatTestResult& result) {
  std::vector<size_t> order(result.TestData.size());
  std::iota(order.begin(), order.end(), 0);
  std::ranges::stable_sort(order, std::greater(), [&](size_t unit) { return result.TestData[unit].ScoreValue; });
  return order;
}

}  // namespace game
