/*
 * Plays a timed animation as a routine that swaps the datum partway through. The base class keeps
 * the time and calls the swap callback, and SetProgress in the derived class draws each moment,
 * here as a horizontal scale read from a curve.
 */
#include "client/toolkit/displays/animated_updaters.h"

#include "engine/assets/codecs.h"
#include "engine/core/timer.h"
#include "engine/scene/transform.h"

namespace game {

void BaseAnimatedUpdater::Describe(Fields& fields) {
  fields.Add("duration", duration_);
  fields.Add("swapTime", swapTime_);
}

Routine BaseAnimatedUpdater::Update(std::function<void()> swapCallback) {
  const Timer timer(duration_, true);
  bool isSwapped = false;
  while (!timer.Expired()) {
    const auto progress = static_cast<float>(timer.Progress());
    // The flag is set as it is tested, so later frames don't swap again. With the defaults this
    // happens after 0.25 seconds.
    if (progress > swapTime_ && !std::exchange(isSwapped, true)) swapCallback();
    isHalfDrawn_ = true;
    SetProgress(progress);
    co_await NextFrame();
  }
  // Covers a long frame that skips from before the swap time to the end, and a swap time of 1 or
  // more.
  if (!isSwapped) swapCallback();
  isHalfDrawn_ = false;
  SetProgress(1);
}

void BaseAnimatedUpdater::OnDisabled() {
  // Deactivating usually ends the routine, and the element mustn't come back squeezed.
  if (std::exchange(isHalfDrawn_, false)) SetProgress(1);
}

void AnimatedScaleUpdater::Describe(Fields& fields) {
  BaseAnimatedUpdater::Describe(fields);
  fields.Add("animationCurve", animationCurve_);
}

void AnimatedScaleUpdater::SetProgress(float progress) {
  GetTransform().SetLocalScale({animationCurve_.Evaluate(progress), 1, 1});
}

}  // namespace game
