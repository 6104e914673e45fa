#include "simulation/combat/aim_target_component.h"

#include "simulation/entities/entity_extensions.h"
#include "simulation/match/recorder.h"
#include "simulation/math/stored_fixed.h"

namespace game {

Fixed3 AimTargetComponent::AimOffset() const { return ToFixed(Stored().saimoffset()); }

Fixed3 AimTargetComponent::GetAimTarget(Fixed timeAhead) const {
  return GetPosition(Owner()) + AimOffset() + lastVelocity_ * timeAhead;
}

void AimTargetComponent::Update() {
  const Fixed3 position = GetPosition(Owner());
  const Fixed time = Recorder()->CurrentTime();
  const Fixed elapsed = time - lastTime_;
  if (lastTime_ >= 0 && elapsed > 0) {
    const Fixed3 velocity = (position - lastPosition_) / elapsed;
    lastVelocity_ = Fixed3::Lerp(lastVelocity_, velocity, VELOCITY_SMOOTH_SPEED * elapsed);
  }
  lastPosition_ = position;
  lastTime_ = time;
}

}  // namespace game
