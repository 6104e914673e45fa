/*
 * Runs a tween as a coroutine that works out its progress from the start time in each frame, so
 * uneven frames don't add up to an error.
 */
#include "engine/animation/tiny_tween.h"

#include <utility>

#include "engine/core/clock.h"

namespace game {

Routine TinyTween::Tween(float duration, Progress progress, Easing easing, Completion completion) {
  if (!easing) easing = EaseNone;
  const double start = Time().GameTime();
  // A duration of zero or less skips the loop, and with it the division below.
  while (duration > 0 && !IsTimeReached(Time().GameTime(), start + double{duration})) {
    progress(easing(static_cast<float>(Time().GameTime() - start) / duration));
    co_await NextFrame();
  }
  progress(1);
  if (completion) completion();
}

Routine TinyTween::Tween(float delay, float duration, Progress progress, Easing easing, Completion completion) {
  co_await Seconds(delay);
  Routine tween = Tween(duration, std::move(progress), std::move(easing), std::move(completion));
  co_await tween;
}

}  // namespace game
