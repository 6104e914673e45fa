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

}  // namespace game
