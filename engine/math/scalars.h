// Helpers for single floats that neither the standard library nor GLM has in this form.
#pragma once

#include <cmath>

namespace game {

/// NaN becomes 0, so the result is always safe to scale and convert to an integer.
constexpr float Clamp01(float value) { return value > 0 ? (value < 1 ? value : 1) : 0; }

/// `t` is clamped to 0..1. For an unclamped blend, use `std::lerp` or `glm::mix`.
constexpr float Lerp(float from, float to, float t) { return std::lerp(from, to, Clamp01(t)); }

/// Steps towards the target without passing it.
float MoveTowards(float current, float target, float maxDelta);

/// The nearest integer; halves go to the even one. Values beyond the range of `int` are clamped, and NaN becomes 0.
int RoundToInt(float value);

/// The same direction as an angle from -pi to pi.
float ToSignedAngleRadians(float angle);
/// The same direction as an angle from -180 to 180.
float ToSignedAngleDegrees(float angle);

/// The shorter way from one angle to another, in degrees. Half a turn is +180.
float DeltaAngle(float from, float to);
/// Blends angles in degrees the shorter way round, with `t` clamped to 0..1. The result isn't wrapped into 0..360.
float LerpAngle(float from, float to, float t);

}  // namespace game
