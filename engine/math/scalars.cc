/*
 * Steps, rounds and wraps single floats, with care for the limits of `int` and for half turns.
 */
#include "engine/math/scalars.h"

#include <glm/trigonometric.hpp>
#include <limits>
#include <numbers>

namespace game {

float MoveTowards(float current, float target, float maxDelta) {
  if (std::abs(target - current) <= maxDelta) return target;
  return target > current ? current + maxDelta : current - maxDelta;
}

int RoundToInt(float value) {
  if (std::isnan(value)) return 0;
  // The largest `int` has no exact float, so the limit is 2^31. Converting a value beyond the
  // range would be undefined.
  if (value >= 0x1p31f) return std::numeric_limits<int>::max();
  if (value <= -0x1p31f) return std::numeric_limits<int>::min();
  return static_cast<int>(std::nearbyint(value));
}

float ToSignedAngleRadians(float angle) {
  constexpr float HALF_TURN = std::numbers::pi_v<float>;
  constexpr float FULL_TURN = 2 * HALF_TURN;
  // `fmod` keeps the sign and leaves less than a full turn, so one correction is enough: 270
  // degrees become -90.
  const float rest = std::fmod(angle, FULL_TURN);
  if (rest > HALF_TURN) return rest - FULL_TURN;
  if (rest < -HALF_TURN) return rest + FULL_TURN;
  return rest;
}

float ToSignedAngleDegrees(float angle) { return glm::degrees(ToSignedAngleRadians(glm::radians(angle))); }

float DeltaAngle(float from, float to) {
  // From 350 to 10, the difference of -340 becomes 20. From 180 to 0 it is -180, which the next
  // line turns into 180.
  const float delta = std::remainder(to - from, 360.0f);
  return delta == -180 ? 180 : delta;
}

// Halfway from 350 to 10 this gives 360, not 0.
float LerpAngle(float from, float to, float t) { return from + DeltaAngle(from, to) * Clamp01(t); }

}  // namespace game
