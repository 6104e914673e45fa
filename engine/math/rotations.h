#pragma once

#include "engine/math/vectors.h"

namespace game {

/// Turns about z, then about x, then about y, in degrees.
Quaternion FromEulerAngles(Vector3 degrees);
/// Each angle is at least 0 and below 360.
Vector3 ToEulerAngles(Quaternion rotation);

/// The rotation whose forward axis points that way, with its up axis as near to `up` as can be. A zero vector gives no
/// rotation.
Quaternion LookRotation(Vector3 forward, Vector3 up = WORLD_UP);

/// The shortest turn from one direction to another. A zero vector gives no rotation.
Quaternion FromToRotation(Vector3 from, Vector3 to);

/// A normalised linear blend the shorter way round, with `t` clamped to 0..1. Unlike `glm::slerp`, its speed isn't
/// even.
Quaternion Lerp(Quaternion from, Quaternion to, float t);

/// Turns a vector towards another at an even speed, and blends their lengths. `t` is clamped to 0..1.
Vector3 Slerp(Vector3 from, Vector3 to, float t);

}  // namespace game
