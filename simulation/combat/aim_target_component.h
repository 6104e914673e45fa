#pragma once

#include "schemas/combat.pb.h"
#include "simulation/entities/component.h"
#include "simulation/match/recordable.h"
#include "simulation/math/fixed_vectors.h"

namespace game {

/// Tells shooters where to aim at its entity, and how far to lead it while it moves.
class AimTargetComponent final : public ComponentOf<AimTargetComponent, core::AimTargetComponent>,
                                 public IRecordable,
                                 public IViewComponent {
 public:
  static constexpr Fixed VELOCITY_SMOOTH_SPEED = 2;  // a second

  /// From the entity's position, for instance up to the middle of its body. It doesn't turn with the entity.
  Fixed3 AimOffset() const;
  /// The point to aim at so many seconds ahead.
  Fixed3 GetAimTarget(Fixed timeAhead) const;

  void Update() override;

 private:
  Fixed3 lastPosition_;
  Fixed3 lastVelocity_;  // smoothed
  Fixed lastTime_ = -1;  // before the first update
};

}  // namespace game
