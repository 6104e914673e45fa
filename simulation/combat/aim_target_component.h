#pragma once

#include "schemas/combat.pb.h"
#include "simulation/entities/component.h"
#include "simulation/match/recordable.h"
#include "simulation/math/fixed_vectors.h"

namespace game {

/// Provides the point that shooters aim at, and tracks the entity's velocity so that they can lead it.
class AimTargetComponent final : public ComponentOf<AimTargetComponent, core::AimTargetComponent>,
                                 public IRecordable,
                                 public IViewComponent {
 public:
  static constexpr Fixed VELOCITY_SMOOTH_SPEED = 2;  // per second

  /// The offset from the entity's position, for example up to its chest. It doesn't rotate with the entity.
  Fixed3 AimOffset() const;
  /// The point to aim at, predicted `timeAhead` seconds ahead.
  Fixed3 GetAimTarget(Fixed timeAhead) const;

  void Update() override;

 private:
  Fixed3 lastPosition_;
  Fixed3 lastVelocity_;  // smoothed
  Fixed lastTime_ = -1;  // -1 before the first update
};

}  // namespace game
