#pragma once

#include <utility>

#include "schemas/configuration.pb.h"
#include "simulation/math/stored_fixed.h"

namespace game {

/// What is tuned for the whole game. Each match has a copy of its own, because a siege may change the factor of
/// critical hits.
class GameConfig {
 public:
  explicit GameConfig(core::GameConfig stored) : stored_(std::move(stored)) {}

  /// For all that is read as it is stored: the rules for names, the input delay, the tables.
  const core::GameConfig& Stored() const { return stored_; }

  Fixed FrameDuration() const { return ToFixed(stored_.sframeduration()); }
  Fixed ZozizEngineGroupDamageBonus() const { return ToFixed(stored_.szozizenginegroupdamagebonus()); }
  Fixed MaxPairDistance() const { return ToFixed(stored_.smaxpairdistance()); }
  /// At least SmallNumber, as the next one.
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
