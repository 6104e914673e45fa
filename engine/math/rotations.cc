#include "engine/math/rotations.h"

#include <cmath>

#include "engine/math/scalars.h"
#include "engine/math/vector_math.h"

namespace game {

Quaternion FromEulerAngles(Vector3 degrees) {
  // The product of the three turns, written out, because clips do this for each joint in each frame.
  const Vector3 half = glm::radians(degrees) * 0.5f;
  Vector3 c(1), s(0);
  for (int axis = 0; axis < 3; ++axis) {
    if (half[axis] == 0) continue;  // as for most joints, about one axis or two
    c[axis] = std::cos(half[axis]);
    s[axis] = std::sin(half[axis]);
  }
  return {c.y * c.x * c.z + s.y * s.x * s.z, c.y * s.x * c.z + s.y * c.x * s.z, s.y * c.x * c.z - c.y * s.x * s.z,
          c.y * c.x * s.z - s.y * s.x * c.z};
}

Vector3 ToEulerAngles(Quaternion rotation) {
  const glm::mat3 axes = glm::mat3_cast(rotation);
  const float level = std::hypot(axes[2].x, axes[2].z);
  Vector3 radians(std::atan2(-axes[2].y, level), 0, 0);
  if (level > 1e-4f) {
    radians.y = std::atan2(axes[2].x, axes[2].z);
    radians.z = std::atan2(axes[0].y, axes[1].y);
  } else {
    // Looking straight up or down, turns about y and z are the same thing.
    radians.y = std::atan2(-axes[0].z, axes[0].x);
  }
  Vector3 degrees = glm::degrees(radians);
  for (int i = 0; i < 3; ++i) degrees[i] = degrees[i] < -1e-4f ? degrees[i] + 360 : std::abs(degrees[i]);
  return degrees;
}

Quaternion LookRotation(Vector3 forward, Vector3 up) {
  if (IsNearlyZero(forward)) return NO_ROTATION;
  forward = glm::normalize(forward);
  Vector3 right = glm::cross(up, forward);
  // `up` says nothing if it lies along the forward axis. Take the shortest turn then.
  if (IsNearlyZero(right)) return Quaternion(WORLD_FORWARD, forward);
  right = glm::normalize(right);
  return glm::quat_cast(glm::mat3(right, glm::cross(forward, right), forward));
}

Quaternion FromToRotation(Vector3 from, Vector3 to) {
  if (IsNearlyZero(from) || IsNearlyZero(to)) return NO_ROTATION;
  return Quaternion(glm::normalize(from), glm::normalize(to));
}

Quaternion Lerp(Quaternion from, Quaternion to, float t) {
  // A quaternion and its negative are the same rotation. The nearer of the two gives the shorter way.
  return glm::normalize(glm::lerp(from, glm::dot(from, to) < 0 ? -to : to, Clamp01(t)));
}

Vector3 Slerp(Vector3 from, Vector3 to, float t) {
  if (IsNearlyZero(from) || IsNearlyZero(to)) return Lerp(from, to, t);
  // GLM's slerp of vectors gives NaN for parallel ones. Its slerp of rotations has no such case.
  const Quaternion turn = glm::slerp(NO_ROTATION, FromToRotation(from, to), Clamp01(t));
  return glm::normalize(turn * from) * Lerp(glm::length(from), glm::length(to), t);
}

}  // namespace game
