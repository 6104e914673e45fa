// Helpers for vectors that GLM lacks, or for which it gives NaN when a vector is zero.
#pragma once

#include "engine/math/scalars.h"
#include "engine/math/vectors.h"

namespace game {

/// Whether it is too short to have a direction.
template <glm::length_t Length>
bool IsNearlyZero(glm::vec<Length, float> vector) {
  return glm::dot(vector, vector) < 1e-10f;
}

/// The vector with length 1, or zero if it has no direction.
template <glm::length_t Length>
glm::vec<Length, float> Normalized(glm::vec<Length, float> vector) {
  return IsNearlyZero(vector) ? glm::vec<Length, float>(0) : vector / glm::length(vector);
}

/// In degrees, from 0 to 180. A vector without a direction is at 90 degrees to everything.
template <glm::length_t Length>
float Angle(glm::vec<Length, float> from, glm::vec<Length, float> to) {
  return glm::degrees(glm::acos(glm::clamp(glm::dot(Normalized(from), Normalized(to)), -1.0f, 1.0f)));
}

/// `t` is clamped to 0..1.
template <glm::length_t Length>
glm::vec<Length, float> Lerp(glm::vec<Length, float> from, glm::vec<Length, float> to, float t) {
  for (glm::length_t i = 0; i < Length; ++i) from[i] = Lerp(from[i], to[i], t);
  return from;
}

/// Steps straight towards the target without passing it.
template <glm::length_t Length>
glm::vec<Length, float> MoveTowards(glm::vec<Length, float> current, glm::vec<Length, float> target,
                                    float maxDistance) {
  const float distance = glm::distance(current, target);
  if (distance <= maxDistance || distance == 0) return target;
  return current + (target - current) / distance * maxDistance;
}

// In the plane, with x to the right and y up.

/// In radians, from -pi to pi. Clockwise is positive, which is the opposite of `Rotate`.
float SignedAngle(Vector2 from, Vector2 to);
/// The clockwise angle in radians, from 0 to 2 pi.
float FullAngle(Vector2 from, Vector2 to);
/// The part of the vector that lies along `onNormal`, which may have any length. Zero if `onNormal` is zero.
Vector2 Project(Vector2 vector, Vector2 onNormal);
/// Turns it counter-clockwise.
Vector2 Rotate(Vector2 vector, float radianAngle);
/// Turns it a quarter clockwise.
constexpr Vector2 Cross(Vector2 vector) { return {vector.y, -vector.x}; }

// In space.

/// The angle in degrees between the vectors' x and y parts, so it is meant for vectors in the XY plane. It is negative
/// if their cross product points away from the normal.
float SignedAngle(Vector3 from, Vector3 to, Vector3 planeNormal);
/// Keeps the direction and limits the length; the minimum is tested first. Throws std::invalid_argument for a vector
/// without a direction.
Vector3 ClampMagnitude(Vector3 vector, float minMagnitude, float maxMagnitude);

}  // namespace game
