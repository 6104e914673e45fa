#include "simulation/abilities/timed_components.h"

#include "simulation/entities/entity.h"
#include "simulation/match/recorder.h"

namespace game {

Fixed ExpiringComponent::GetTimeRemaining(Fixed currentTime) const {
  // Don't compute start + duration: that sum may overflow.
  return startTime_ ? Fixed::Max(0, Duration() - (currentTime - *startTime_)) : Duration();
}

Fixed ExpiringComponent::GetProgress(Fixed currentTime) const {
  const Fixed duration = Duration();
  if (duration == 0) return 1;
  return 1 - Fixed::Max(0, GetTimeRemaining(currentTime) / duration);
}

void ExpiringComponent::Update() {
  const Fixed now = Recorder()->CurrentTime();
  if (!startTime_) startTime_ = now;
  const Fixed remaining = GetTimeRemaining(now);
  if (remaining > Recorder()->FrameDuration()) return;
  // A component that starts mid-frame may get here twice. That is harmless: removing it deletes its second action.
  Recorder()->Record(now + remaining, [this, owner = Owner()] {
    OnExpired();  // may remove the component itself
    owner->DestroyComponent(this);
  });
}

void BaseStatusEffect::Update() {
  ExpiringComponent::Update();
  if (hasReplacedOlder_) return;
  hasReplacedOlder_ = true;
  std::vector<Component*> others;
  for (BaseStatusEffect* effect : Owner()->GetOwnComponents<BaseStatusEffect>()) {
    if (effect != this && &effect->Type() == &Type()) others.push_back(effect);
  }
  for (Component* other : others) Owner()->DestroyComponent(other);
}

void BaseStatusEffect::CopyBase(const BaseStatusEffect& from) {
  SetLevel(from.Level());
  CopyStart(from);
}

}  // namespace game
