#pragma once

#include <optional>

#include "engine/math/vectors.h"

namespace game {

/// A half-line in the engine's space. `Ray` is the simulation's, in fixed point.
struct WorldRay {
  Vector3 Origin{0};
  Vector3 Direction = WORLD_FORWARD;

  /// Where it meets a plane, from either side. None if it points away from the plane or runs parallel to it.
  std::optional<Vector3> IntersectPlane(Vector3 pointOnPlane, Vector3 normal) const;
};

}  // namespace game
