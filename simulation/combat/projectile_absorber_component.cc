#include "simulation/combat/projectile_absorber_component.h"

#include "simulation/match/recorder.h"

namespace game {

void ProjectileAbsorberComponent::ProjectileHit(const ProjectileHitData& hit) {
  hits_.push_back(hit);
  lastHitTimestamp_ = Recorder()->CurrentTime();
  Changed.Raise(this);
}

void ProjectileAbsorberComponent::CopyRuntime(const ProjectileAbsorberComponent& from) {
  lastHitTimestamp_ = from.lastHitTimestamp_;
  // A blueprint never has hits and may be cloned by several threads, so it must not be written to.
  if (!from.hits_.empty()) hits_.swap(from.hits_);
}

}  // namespace game
