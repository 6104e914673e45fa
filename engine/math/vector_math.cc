/*
 * Computes signed angles, projections, turns and length limits. The signed angles take their size
 * from `Angle`, which is in degrees and gives 90 for a zero vector, and their sign from the side
 * on which `to` lies. Those in the plane convert to radians, while the one in space stays in
 * degrees.
 */
#include "engine/math/vector_math.h"

#include <cmath>
#include <numbers>
#include <stdexcept>

#include "engine/math/swizzles.h"

namespace game {

float SignedAngle(Vector2 from, Vector2 to) {
  const float angle = glm::radians(Angle(from, to));
  // From (0, 1) to (1, 0) the dot product is 1, so this clockwise quarter turn is positive.
  return glm::dot(to, Cross(from)) >= 0 ? angle : -angle;
}

float FullAngle(Vector2 from, Vector2 to) {
  const float angle = SignedAngle(from, to);
  return angle < 0 ? angle + 2 * std::numbers::pi_v<float> : angle;
}

Vector2 Project(Vector2 vector, Vector2 onNormal) {
  const float squaredLength = glm::dot(onNormal, onNormal);
  // Dividing by the squared length saves normalising: (3, 4) onto (2, 0) gives (2, 0) * 6 / 4 =
  // (3, 0).
  return squaredLength == 0 ? Vector2(0) : onNormal * glm::dot(vector, onNormal) / squaredLength;
}

Vector2 Rotate(Vector2 vector, float radianAngle) {
  const float cos = std::cos(radianAngle);
  const float sin = std::sin(radianAngle);
  return {vector.x * cos - vector.y * sin, vector.y * cos + vector.x * sin};
}

float SignedAngle(Vector3 from, Vector3 to, Vector3 planeNormal) {
  const float angle = Angle(XY(from), XY(to));
  return glm::dot(planeNormal, glm::cross(from, to)) >= 0 ? angle : -angle;
}

Vector3 ClampMagnitude(Vector3 vector, float minMagnitude, float maxMagnitude) {
  if (IsNearlyZero(vector)) throw std::invalid_argument("[Vector3Extensions] Zero vector has no direction!");
  const float squaredLength = glm::dot(vector, vector);
  if (squaredLength < minMagnitude * minMagnitude) return Normalized(vector) * minMagnitude;
  if (squaredLength > maxMagnitude * maxMagnitude) return Normalized(vector) * maxMagnitude;
  return vector;
}

}  // namespace game
