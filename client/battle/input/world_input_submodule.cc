#include "client/battle/input/world_input_submodule.h"

#include "engine/graphics/camera.h"
#include "engine/math/world_ray.h"

namespace game {

std::optional<Vector3> GetGroundPoint(Vector2 screenPoint) {
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return std::nullopt;
  return camera->ScreenPointToRay(screenPoint, true).IntersectPlane(Vector3(0), WORLD_UP);
}

}  // namespace game
