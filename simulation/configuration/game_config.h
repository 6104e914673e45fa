#pragma once

#include <utility>

#include "schemas/configuration.pb.h"
#include "simulation/math/stored_fixed.h"

namespace game {

/// Tuning values for the whole game. Each match has its own copy, because a siege may change the critical hit
/// multiplier.
class GameConfig {
 public:
  explicit GameConfig(core::GameConfig stored) : stored_(std::move(stored)) {}

  /// For values that need no conversion: the rules for names, the input delay, the tables.
  const core::GameConfig& Stored() const { return stored_; }

  Fixed FrameDuration() const { return ToFixed(stored_.sframeduration()); }
  Fixed ZozizEngineGroupDamageBonus() const { return ToFixed(stored_.szozizenginegroupdamagebonus()); }
  Fixed MaxPairDistance() const { return ToFixed(stored_.smaxpairdistance()); }
  /// This and BurningSpeedScale are at least SmallNumber.
  Fixed EffectOverTimeInterval() const {
    return Fixed::Max(ToFixed(stored_.seffectovertimeinterval()), Fixed::SmallNumber);
  }
  Fixed BurningSpeedScale() const { return Fixed::Max(ToFixed(stored_.sburningspeedscale()), Fixed::SmallNumber); }

  Fixed CriticalHitMultiplier() const { return ToFixed(stored_.scriticalhitmultiplier()); }
  void SetCriticalHitMultiplier(Fixed factor) { *stored_.mutable_scriticalhitmultiplier() = ToStored(factor); }

 private:
  core::GameConfig stored_;
};

}  // namespace game
