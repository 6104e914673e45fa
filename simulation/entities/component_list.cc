#include "simulation/component_list.h"

#include "simulation/entities/blueprint_components.h"
#include "simulation/entities/component_registry.h"

namespace game {

void RegisterEntityComponents() {
  RegisterComponent<InstanceComponent>();
  RegisterComponent<CloneComponent>();
}

}  // namespace game
