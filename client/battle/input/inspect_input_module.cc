/*
 * Answers a tap with the entity under it. The tap becomes a ray from the camera, which is cast
 * through the simulation's physics, and the result is raised as a signal.
 */
#include "client/battle/input/inspect_input_module.h"

#include "client/battle/runner/game_controller.h"
#include "client/battle/runner/game_facade.h"
#include "client/toolkit/fixed_conversions.h"
#include "engine/graphics/camera.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/game_model.h"
#include "simulation/physics/physics_system.h"

namespace game {

InspectInputModule::InspectInputModule(GameFacade& game) : game_(&game) {}

void InspectInputModule::TapInput(PointerEventData& event) {
  event.Use();
  const Ref<Camera> camera = Camera::Main();
  // Raised with null here too, so that listeners can end an earlier inspection.
  if (!camera || !IsMatchRunning(game_)) return OnInspectEntity.Raise(nullptr, Vector3(0));

  const WorldRay ray = camera->ScreenPointToRay(event.PressPosition, true);
  game_->Controller().ExecuteOnModel([&](GameModel& model) {
    // Environment colliders are filtered out, so a tap on bare ground counts as a miss.
    const PhysicsSystem::Hit hit = model.PhysicsSystem()->Raycast(
        ColliderGroups::ID::All, Ray3D(ToFixed3(ray.Origin), ToFixed3(ray.Direction)), RAYCAST_DISTANCE,
        [](const ICollider3D* collider) { return !IsEnvironment(collider->Owner()); });
    if (!hit) return OnInspectEntity.Raise(nullptr, Vector3(0));

    const Entity* entity = hit.collider->Owner();
    // An entity at height 2 with a vertical extent of 1.5 gives a point at height 3.5.
    const auto halfHeight = static_cast<float>(hit.collider->GetBoundingBox().Extents.Y);
    OnInspectEntity.Raise(entity, ToVector3(GetPosition(entity)) + WORLD_UP * halfHeight);
  });
}

}  // namespace game
