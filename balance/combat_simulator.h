// Ranks all units that players can own by how they do in a fixed set of combat tests.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "balance/combat_tests.h"

namespace game {

/// What one test, or the average of several, says of every unit.
struct CombatTestResult {
  struct Data {
    Fixed AbsoluteValue;
    Fixed ScoreValue;  // 1 for the best unit and 0 for the worst
  };

  std::string TestName;
  std::string TestDescription;
  std::string DataUnit;
  std::vector<Data> TestData;  // in the order of the units

  /// Averages the scores. All results must be of the same units.
  static CombatTestResult CreateAverage(const std::string& name, const std::vector<CombatTestResult>& results);
};

/// Tests that measure the same thing in different ways.
class CombatTestGroup {
 public:
  using Tests = std::vector<std::unique_ptr<ICombatTest>>;

  CombatTestGroup(std::string name, Tests tests) : name_(std::move(name)), tests_(std::move(tests)) {}

  const std::string& Name() const { return name_; }
  /// Empty until `Run`.
  const std::vector<CombatTestResult>& Results() const { return results_; }
  const CombatTestResult& Average() const { return average_; }

  void Run(const std::vector<const Entity*>& units, int32_t level, int32_t threads);
  static CombatTestResult RunTest(const ICombatTest& test, const std::vector<const Entity*>& units, int32_t level,
                                  int32_t threads);

 private:
  std::string name_;
  Tests tests_;
  std::vector<CombatTestResult> results_;
  CombatTestResult average_;
};

class CombatSimulator {
 public:
  /// Runs all tests. The data must outlive this object.
  CombatSimulator(const BattleData& data, int32_t level, int32_t threads);

  const std::vector<const Entity*>& Units() const { return units_; }
  const std::vector<CombatTestGroup>& Groups() const { return groups_; }

  /// The averages of the groups that count for the ranking, and their total.
  std::vector<CombatTestResult> Overview() const;
  /// The positions of all units, the best in that result first.
  static std::vector<size_t> Rank(const CombatTestResult& result);

 private:
  std::vector<const Entity*> units_;
  std::vector<CombatTestGroup> groups_;
};

}  // namespace game
