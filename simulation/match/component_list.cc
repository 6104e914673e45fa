#include "simulation/component_list.h"

#include "simulation/entities/component_registry.h"
#include "simulation/match/faction_member_component.h"
#include "simulation/match/player_unit_spawner_component.h"
#include "simulation/match/preview_components.h"

namespace game {

void RegisterMatchComponents() {
  RegisterComponent<PreviewGraphicComponent>();
  RegisterComponent<PreviewInfoComponent>();
  RegisterComponent<FactionMemberComponent>();
  RegisterComponent<PlayerUnitSpawnerComponent>();
}

}  // namespace game
