/*
 * Tells the input modules whether the match still runs, and where a ray through a point of the
 * screen meets the horizontal plane at height 0.
 */
#include "client/battle/input/world_input_submodule.h"

#include "client/battle/runner/game_controller.h"
#include "client/battle/runner/game_facade.h"
#include "engine/graphics/camera.h"
#include "engine/math/world_ray.h"

namespace game {

bool IsMatchRunning(const Ref<GameFacade>& game) { return game && game->Controller().Running(); }

std::optional<Vector3> GetGroundPoint(Vector2 screenPoint) {
  const Ref<Camera> camera = Camera::Main();
  if (!camera) return std::nullopt;
  return camera->ScreenPointToRay(screenPoint, true).IntersectPlane(Vector3(0), WORLD_UP);
}

}  // namespace game
