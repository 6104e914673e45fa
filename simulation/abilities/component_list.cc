#include "simulation/component_list.h"

#include "simulation/abilities/ability_units.h"
#include "simulation/abilities/add_component_on_hit_component.h"
#include "simulation/abilities/convert_faction_component.h"
#include "simulation/abilities/cooldown_modifiers.h"
#include "simulation/abilities/door_component.h"
#include "simulation/abilities/dynamos.h"
#include "simulation/abilities/effects_over_time.h"
#include "simulation/abilities/entity_spawner_component.h"
#include "simulation/abilities/invisiblity_component.h"
#include "simulation/abilities/leeches.h"
#include "simulation/abilities/replacing_components.h"
#include "simulation/abilities/stat_modifiers.h"
#include "simulation/abilities/status_effects.h"
#include "simulation/entities/component_registry.h"

namespace game {

void RegisterAbilityComponents() {
  RegisterComponent<StunnedComponent>();
  RegisterComponent<SlowedComponent>();
  RegisterComponent<FrenziedComponent>();
  RegisterComponent<UnluckyComponent>();
  RegisterComponent<DenseComponent>();
  RegisterComponent<RageComponent>();
  RegisterComponent<RegenerationComponent>();
  RegisterComponent<TachyonTerminationComponent>();
  RegisterComponent<InvisiblityComponent>();
  RegisterComponent<BleedingComponent>();
  RegisterComponent<BurningComponent>();
  RegisterComponent<DecayComponent>();
  RegisterComponent<HealthDegenerationComponent>();
  RegisterComponent<ArmorModifierComponent>();
  RegisterComponent<ArmorPiercingModifierComponent>();
  RegisterComponent<CritChanceModifierComponent>();
  RegisterComponent<DamageModifierComponent>();
  RegisterComponent<TakenDamageModifierComponent>();
  RegisterComponent<TimeModifierComponent>();
  RegisterComponent<DpsDynamoComponent>();
  RegisterComponent<ArmorDynamoComponent>();
  RegisterComponent<ArmorPiercingDynamoComponent>();
  RegisterComponent<DamageLeechComponent>();
  RegisterComponent<HealthLeechComponent>();
  RegisterComponent<AddComponentOnHitComponent>();
  RegisterComponent<ConvertFactionComponent>();
  RegisterComponent<SingularityPylonComponent>();
  RegisterComponent<DoorComponent>();
  RegisterComponent<EntitySpawnerComponent>();
  RegisterComponent<SpawnOnDeathComponent>();
  RegisterComponent<ResurrectingComponent>();
  RegisterComponent<ResurrectedComponent>();
  RegisterComponent<SpawnTriggerUnitComponent>();
  RegisterComponent<SupportUnitAttackComponent>();
  RegisterComponent<SupportUnitComponent>();
}

}  // namespace game
