// Measurements of how one unit fights, each in a match of its own on an empty plain, without players or a display.
// Tests only read the game data, so several threads may run them at once.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "master_data/battle.h"
#include "schemas/sieges.pb.h"

namespace game {

enum class CombatTestType { LowerBetter, HigherBetter };

class ICombatTest {
 public:
  const std::string Name;
  const std::string Description;
  const CombatTestType Type;
  const std::string DataUnit;  // what the result is counted in

  virtual ~ICombatTest() = default;

  virtual Fixed RunTest(const Entity* unit, int32_t level) const = 0;

 protected:
  /// Throws if frames have no duration, because a match would then never end.
  ICombatTest(std::string name, std::string description, CombatTestType type, std::string dataUnit,
              const BattleData& data);

  const BattleData& data_;
};

/// How long the unit takes to destroy all dummies.
class KillCombatTest final : public ICombatTest {
 public:
  struct Target {
    std::shared_ptr<Entity> Dummy;
    Fixed3 TargetOffset;
  };

  KillCombatTest(std::string name, std::string description, const BattleData& data, std::vector<Target> targets);
  Fixed RunTest(const Entity* unit, int32_t level) const override;

 private:
  std::vector<Target> targets_;
};

/// How long the unit's side lasts against attackers.
class SurviveCombatTest final : public ICombatTest {
 public:
  struct Target {
    std::string TargetUID;
    int32_t TargetLevel;
    Fixed3 TargetOffset;
  };

  SurviveCombatTest(std::string name, std::string description, const BattleData& data, std::vector<Target> targets);
  Fixed RunTest(const Entity* unit, int32_t level) const override;

 private:
  std::vector<Target> targets_;
};

/// When the unit first hurts a dummy that stands far away.
class SpeedCombatTest final : public ICombatTest {
 public:
  SpeedCombatTest(std::string name, const BattleData& data, std::shared_ptr<Entity> dummy);
  Fixed RunTest(const Entity* unit, int32_t level) const override;

 private:
  std::shared_ptr<Entity> dummy_;
};

/// The damage per second to a dummy, after some seconds in which the unit gets going.
class DpsCombatTest final : public ICombatTest {
 public:
  DpsCombatTest(std::string name, const BattleData& data, std::shared_ptr<Entity> dummy);
  Fixed RunTest(const Entity* unit, int32_t level) const override;

 private:
  std::shared_ptr<Entity> dummy_;
};

namespace CombatTestUtils {

/// A blueprint of something that only takes damage: a gate, or otherwise a unit.
std::shared_ptr<Entity> CreateTargetDummy(Fixed health, Fixed armor, bool bio, bool tech, bool quantumGate, bool taunt);

/// A map with nothing but flat ground.
core::Zoziz CreateTestZoziz();

}  // namespace CombatTestUtils

}  // namespace game
