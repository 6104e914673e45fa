#include "client/toolkit/lists/scroll_glide.h"

#include <algorithm>
#include <cmath>

#include "engine/core/clock.h"
#include "engine/math/scalars.h"

namespace game {

float GetScrollRange(const ScrollView& view, Axis axis) {
  const RectTransform* content = view.Content();
  if (!content) return 0;
  // A tablet may show the content larger than it was designed.
  return std::max(content->Size()[axis] * content->LocalScale()[axis] - view.Viewport().Size()[axis], 0.0f);
}

void GlideTowards(ScrollView& view, Axis axis, float target, float speed) {
  // In canvas units a second. It ends a glide without a jump, however long the content is.
  constexpr float SLOWEST_GLIDE = 40;

  view.StopMovement();
  const float range = GetScrollRange(view, axis);
  if (speed <= 0) return view.SetNormalizedPosition(axis, target);
  if (range < 1) {
    // Content that fits has no positions to glide through, but an enabled view springs back by itself.
    if (!view.IsEnabled()) view.SetNormalizedPosition(axis, target);
    return;
  }
  const float position = view.NormalizedPosition(axis);
  if (std::abs(target - position) * range < 0.05f) return;
  const float rate = std::max(std::abs(target - position) * speed, SLOWEST_GLIDE / range);
  view.SetNormalizedPosition(axis, MoveTowards(position, target, rate * Time().UnscaledDeltaTime()));
}

}  // namespace game
