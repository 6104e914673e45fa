#include "engine/widgets/scroll_axis.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace game {
namespace {

/// A fling slows down by a factor of e in 1 / FRICTION seconds, so it travels its speed / FRICTION.
constexpr float FRICTION = 2.5f;
/// Of the critically damped spring at the ends, per second.
constexpr float SPRING_RATE = 14;
/// The share of the finger's movement that the content follows just beyond an end.
constexpr float STRETCH = 0.55f;
constexpr float RESTING_SPEED = 8;
constexpr float RESTING_DISTANCE = 0.25f;

}  // namespace

float ScrollAxis::Overshoot() const { return Offset - std::clamp(Offset, 0.0f, Range); }

float ScrollAxis::NormalizedOffset() const {
  if (Range > 0) return Offset / Range;
  return Offset > RESTING_DISTANCE ? 1 : 0;
}

void ScrollAxis::PullTo(float pulled, bool isElastic) {
  Offset = std::clamp(pulled, 0.0f, Range);
  const float beyond = (pulled - Offset) * STRETCH;
  if (isElastic && ViewLength > 0) Offset += beyond * ViewLength / (ViewLength + std::abs(beyond));
}

float ScrollAxis::PulledOffset() const {
  const float overshoot = Overshoot();
  return Offset - overshoot + overshoot * ViewLength / std::max(ViewLength - std::abs(overshoot), 1.0f) / STRETCH;
}

// Both movements are exact solutions, so they don't depend on the frame rate.
void ScrollAxis::Advance(float seconds, float* velocity, bool isElastic) {
  const float overshoot = Overshoot();
  if (isElastic && (std::abs(overshoot) > RESTING_DISTANCE || (overshoot != 0 && *velocity != 0))) {
    const float drift = *velocity + SPRING_RATE * overshoot, decay = std::exp(-SPRING_RATE * seconds);
    const float remaining = (overshoot + drift * seconds) * decay;
    Offset += remaining - overshoot;
    *velocity = (*velocity - SPRING_RATE * drift * seconds) * decay;
    if (std::abs(remaining) <= RESTING_DISTANCE && std::abs(*velocity) < RESTING_SPEED) *velocity = 0;
    return;
  }

  // The spring takes over only in the next frame, so a list that adds items at its end meanwhile keeps its speed.
  // Until then, a long frame must not carry it further than the spring would have let it go.
  const float reach = isElastic ? std::abs(*velocity) / (SPRING_RATE * std::numbers::e_v<float>) : 0;
  const float decay = std::exp(-FRICTION * seconds);
  const float glided = Offset + *velocity * (1 - decay) / FRICTION;
  Offset = std::clamp(glided, -reach, Range + reach);
  *velocity *= decay;
  if (std::abs(*velocity) < RESTING_SPEED || (!isElastic && Offset != glided)) *velocity = 0;
}

}  // namespace game
