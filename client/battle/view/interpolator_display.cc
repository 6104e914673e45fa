#include "client/battle/view/interpolator_display.h"

#include "engine/assets/codecs.h"
#include "engine/core/clock.h"
#include "engine/math/scalars.h"

namespace game {

void BaseInterpolatorDisplay::Describe(Fields& fields) { fields.Add("animationTime", animationTime_); }

void BaseInterpolatorDisplay::OnDisabled() {
  StopAllRoutines();
  if (HasInterpolator()) CleanInterpolator();
}

Routine BaseInterpolatorDisplay::TryInitialize() {
  ShowDisplay(false);
  while (!HasInterpolator()) {
    Routine search = FindInterpolator();
    co_await search;
    if (!HasInterpolator()) co_await NextFrame();
  }
  InitializeInterpolator();
  ShowDisplay(true);
}

Routine BaseInterpolatorDisplay::AnimateValueTo(float start, float target) {
  const double startTime = Time().RealTime();
  while (!IsTimeReached(Time().RealTime(), startTime + animationTime_)) {
    co_await NextFrame();
    SetDisplayValue(Lerp(start, target, static_cast<float>(Time().RealTime() - startTime) / animationTime_));
  }
  SetDisplayValue(target);
}

}  // namespace game
