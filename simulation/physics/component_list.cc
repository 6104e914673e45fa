/*
 * Registers the component types of physics, which are the transform and the three collider shapes,
 * with the component registry in one call.
 */
#include "simulation/component_list.h"

#include "simulation/entities/component_registry.h"
#include "simulation/physics/collider_components.h"
#include "simulation/physics/transform_component.h"

namespace game {

void RegisterPhysicsComponents() {
  RegisterComponent<TransformComponent>();
  RegisterComponent<BoxColliderComponent>();
  RegisterComponent<CapsuleColliderComponent>();
  RegisterComponent<SphereColliderComponent>();
}

}  // namespace game
