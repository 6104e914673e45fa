#include "simulation/navigation/activation_delay_component.h"

#include "simulation/entities/entity_extensions.h"
#include "simulation/match/recorder.h"
#include "simulation/math/stored_fixed.h"

namespace game {

Fixed ActivationDelayComponent::TotalActivationTime() const {
  return GetValueForLevel(Owner(), Stored().sactivationtime());
}

void ActivationDelayComponent::Update() {
  if (endTime_) return;
  beginTime_ = Recorder()->CurrentTime();
  endTime_ = beginTime_ + TotalActivationTime();
  Recorder()->Record(*endTime_, [this] { Owner()->DestroyComponent(this); });
  Changed.Raise(this);  // the snapshot that the view got at the spawn has no times yet
}

void ActivationDelayComponent::CopyRuntime(const ActivationDelayComponent& from) {
  beginTime_ = from.beginTime_;
  endTime_ = from.endTime_;
}

}  // namespace game
