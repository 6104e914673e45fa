#include "simulation/navigation/activation_delay_component.h"

#include "simulation/entities/entity_extensions.h"
#include "simulation/match/recorder.h"
#include "simulation/math/stored_fixed.h"

namespace game {

Fixed ActivationDelayComponent::TotalActivationTime() const {
  return GetValueForLevel(Owner(), Stored().sactivationtime());
}

void ActivationDelayComponent::Update() {
  if (recorded_) return;
  recorded_ = true;
  recordedTime_ = Recorder()->CurrentTime();
  Recorder()->Record(EndActivatingTime(), [this] { Owner()->DestroyComponent(this); });
}

void ActivationDelayComponent::CopyRuntime(const ActivationDelayComponent& from) {
  recorded_ = from.recorded_;
  recordedTime_ = from.recordedTime_;
}

}  // namespace game
