#include "simulation/component_list.h"

#include "simulation/entities/blueprint_components.h"
#include "simulation/entities/component_registry.h"
#include "simulation/match/preview_components.h"
#include "simulation/physics/transform_component.h"
#include "simulation/units/level_component.h"

namespace game {

void RegisterComponents() {
  RegisterComponent<InstanceComponent>();
  RegisterComponent<CloneComponent>();

  RegisterComponent<PreviewGraphicComponent>();
  RegisterComponent<PreviewInfoComponent>();

  RegisterComponent<TransformComponent>();

  RegisterComponent<LevelComponent>();
  RegisterComponent<UpgradableComponent>();
}

}  // namespace game
