/*
 * Finds where a ray meets a plane. GLM's distance counts in lengths of `Direction`, which
 * therefore needn't be 1.
 */
#include "engine/math/world_ray.h"

#define GLM_ENABLE_EXPERIMENTAL
#include <glm/gtx/intersect.hpp>

namespace game {

std::optional<Vector3> WorldRay::IntersectPlane(Vector3 pointOnPlane, Vector3 normal) const {
  float distance = 0;
  if (!glm::intersectRayPlane(Origin, Direction, pointOnPlane, normal, distance)) return std::nullopt;
  return Origin + Direction * distance;
}

}  // namespace game
