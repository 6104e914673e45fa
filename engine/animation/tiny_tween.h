#pragma once

#include <functional>

#include "engine/core/routine.h"

namespace game {

/// Routines that report a progress from 0 to 1 over some game time. Stopping one skips its last two calls.
///
///     fade_.Stop();
///     fade_ = Start(TinyTween::Tween(0.3f, [this](float t) { group_->SetAlpha(t); }, TinyTween::EaseOut));
class TinyTween {
 public:
  using Progress = std::function<void(float progress)>;
  using Easing = std::function<float(float t)>;
  using Completion = std::function<void()>;

  /// Reports the eased progress in each frame, from its first step on. At the end it reports exactly 1, and then calls
  /// the completion.
  static Routine Tween(float duration, Progress progress, Easing easing = {}, Completion completion = {});
  /// Waits first, at least until the next frame.
  static Routine Tween(float delay, float duration, Progress progress, Easing easing = {}, Completion completion = {});

  static float EaseNone(float t) { return t; }
  static float EaseIn(float t) { return t * t; }
  static float EaseOut(float t) { return 1 - (1 - t) * (1 - t); }
  static float EaseInOutBezier(float t) { return t * t * (3 - 2 * t); }
};

}  // namespace game
