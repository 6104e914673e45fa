#pragma once

#include "engine/math/color.h"
#include "engine/math/scalars.h"
#include "engine/math/vectors.h"

namespace game {

/// One live particle. Its position, velocity and size are in the space of its system.
struct Particle {
  /// From 0 at its birth to 1 at its death.
  float Progress() const { return Clamp01(1 - RemainingLifetime / StartLifetime); }

  Vector3 Position{0};
  Vector3 Velocity{0};
  float RemainingLifetime = 0;
  float StartLifetime = 0;
  float StartSize = 0;
  Color StartColor;
  /// It is first turned by `Angle` about `Axis`, and then by `Orientation`.
  Quaternion Orientation = NO_ROTATION;
  Vector3 Axis{0};
  float Angle = 0;  // in degrees
  float Spin = 0;   // in degrees a second
};

}  // namespace game
