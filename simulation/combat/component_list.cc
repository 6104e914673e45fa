#include "simulation/component_list.h"

#include "simulation/combat/add_components_attack_component.h"
#include "simulation/combat/aim_group_component.h"
#include "simulation/combat/aim_target_component.h"
#include "simulation/combat/animation_component.h"
#include "simulation/combat/area_effects.h"
#include "simulation/combat/area_targetter_component.h"
#include "simulation/combat/damage_component.h"
#include "simulation/combat/damage_on_death_component.h"
#include "simulation/combat/damage_owner_component.h"
#include "simulation/combat/health_component.h"
#include "simulation/combat/melee_unit_component.h"
#include "simulation/combat/projectile_absorber_component.h"
#include "simulation/combat/projectile_component.h"
#include "simulation/combat/ranged_unit_component.h"
#include "simulation/combat/turret_component.h"
#include "simulation/combat/zoziz_engine_component.h"
#include "simulation/entities/component_registry.h"

namespace game {

void RegisterCombatComponents() {
  RegisterComponent<HealthComponent>();
  RegisterComponent<DamagedComponent>();
  RegisterComponent<DeadComponent>();
  RegisterComponent<AnimationComponent>();
  RegisterComponent<AimTargetComponent>();
  RegisterComponent<ProjectileAbsorberComponent>();
  RegisterComponent<MeleeUnitComponent>();
  RegisterComponent<RangedUnitComponent>();
  RegisterComponent<AddComponentsAttackComponent>();
  RegisterComponent<TurretComponent>();
  RegisterComponent<ZozizEngineComponent>();
  RegisterComponent<AimGroupComponent>();
  RegisterComponent<ProjectileComponent>();
  RegisterComponent<DamageComponent>();
  RegisterComponent<DamageOwnerComponent>();
  RegisterComponent<DamageOnDeathComponent>();
  RegisterComponent<AreaTargetterComponent>();
  RegisterComponent<DamageOnAreaComponent>();
  RegisterComponent<HealOnAreaComponent>();
  RegisterComponent<AddComponentOnAreaComponent>();
}

}  // namespace game
