/*
 * Hands the concrete component types of the simulation to the component registry, one template
 * call for each type. The long list of includes exists for these calls, since they name types from
 * all over the simulation. The function keeps no state and returns nothing; whatever it achieves
 * happens inside RegisterComponent. Interfaces are not registered here but named in the INTERFACES
 * table.
 */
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
#include "simulation/entities/blueprint_components.h"
#include "simulation/entities/component_registry.h"
#include "simulation/match/faction_member_component.h"
#include "simulation/match/preview_components.h"
#include "simulation/navigation/activation_delay_component.h"
#include "simulation/navigation/brain_components.h"
#include "simulation/navigation/flock_member_component.h"
#include "simulation/navigation/jump_component.h"
#include "simulation/navigation/navigation_agent_component.h"
#include "simulation/navigation/navigation_blocker_component.h"
#include "simulation/navigation/target_components.h"
#include "simulation/navigation/target_finder_components.h"
#include "simulation/physics/collider_components.h"
#include "simulation/physics/transform_component.h"
#include "simulation/sieges/objectives.h"
#include "simulation/sieges/quantum_gate_component.h"
#include "simulation/sieges/siege_behaviours.h"
#include "simulation/units/cleanup_component.h"
#include "simulation/units/collection_components.h"
#include "simulation/units/deployment_components.h"
#include "simulation/units/hero_components.h"
#include "simulation/units/level_component.h"
#include "simulation/units/mount_component.h"
#include "simulation/units/name_components.h"
#include "simulation/units/unit_tags.h"

namespace game {

// The calls take no arguments, so the type alone says what is registered. To add a component,
// include its header above and add one call here. A misspelled type stops the build, but a
// forgotten call does not, so a new component without one still compiles. The blank lines only
// group the calls.
void RegisterComponents() {
  RegisterComponent<InstanceComponent>();
  RegisterComponent<CloneComponent>();

  RegisterComponent<TransformComponent>();
  RegisterComponent<BoxColliderComponent>();
  RegisterComponent<CapsuleColliderComponent>();
  RegisterComponent<SphereColliderComponent>();

  RegisterComponent<PreviewGraphicComponent>();
  RegisterComponent<PreviewInfoComponent>();
  RegisterComponent<FactionMemberComponent>();

  // TurretComponent::Describe uses this type's GetValueForLevel to work out damage for a level.
  RegisterComponent<LevelComponent>();
  RegisterComponent<UpgradableComponent>();
  RegisterComponent<DeployCooldownComponent>();
  RegisterComponent<InventoryUnitComponent>();
  RegisterComponent<GroupDeployComponent>();
  RegisterComponent<DeployBlockerComponent>();
  RegisterComponent<RarityComponent>();
  RegisterComponent<HouseMemberComponent>();
  RegisterComponent<RankUpComponent>();
  RegisterComponent<CatalystComponent>();
  RegisterComponent<WeightComponent>();
  RegisterComponent<HeroComponent>();
  RegisterComponent<PassivePowerComponent>();
  // MountComponent and MountedComponent are two separate types, and each needs its own call.
  RegisterComponent<MountComponent>();
  RegisterComponent<MountedComponent>();
  RegisterComponent<NameComponent>();
  RegisterComponent<DescriptionComponent>();
  RegisterComponent<SubtitleComponent>();
  RegisterComponent<IconComponent>();
  RegisterComponent<GraphicComponent>();
  RegisterComponent<DebugNameComponent>();
  RegisterComponent<UnitHelpComponent>();
  RegisterComponent<GachaModelComponent>();
  RegisterComponent<PowerComponent>();
  RegisterComponent<EnvironmentComponent>();
  RegisterComponent<FortressPieceComponent>();
  RegisterComponent<TechComponent>();
  RegisterComponent<BioComponent>();
  RegisterComponent<DroneComponent>();
  RegisterComponent<DummyUnitComponent>();
  RegisterComponent<PylonComponent>();
  RegisterComponent<FastConstructComponent>();
  RegisterComponent<HeavyConstructComponent>();
  RegisterComponent<SquadMemberComponent>();
  RegisterComponent<CleanupComponent>();

  RegisterComponent<HealthComponent>();
  // Not the same type as DamageComponent further down; the names differ by one letter.
  RegisterComponent<DamagedComponent>();
  RegisterComponent<DeadComponent>();
  RegisterComponent<AnimationComponent>();
  RegisterComponent<AimTargetComponent>();
  RegisterComponent<ProjectileAbsorberComponent>();
  RegisterComponent<MeleeUnitComponent>();
  RegisterComponent<RangedUnitComponent>();
  // Easily confused with AddComponentOnAreaComponent and AddComponentOnHitComponent, which are
  // separate types with calls of their own below.
  RegisterComponent<AddComponentsAttackComponent>();
  // Only the final class is registered. The interfaces it derives from, such as IAimable and
  // IAttackComponent, are in INTERFACES instead.
  RegisterComponent<TurretComponent>();
  // The one type that is both registered here and listed in INTERFACES, where its name is
  // "IAimGroupMember".
  RegisterComponent<ZozizEngineComponent>();
  // ZozizEngineComponent::JoinNewGroup also adds this in code, to an empty entity that it spawns,
  // so it does not have to come from an entity's stored data.
  RegisterComponent<AimGroupComponent>();
  // The turret and the siege engine set gravity, damage, piercing and the critical hit on this
  // component for each shot, so those values come from the weapon and not from the projectile's
  // own data.
  RegisterComponent<ProjectileComponent>();
  RegisterComponent<DamageComponent>();
  RegisterComponent<DamageOwnerComponent>();
  RegisterComponent<DamageOnDeathComponent>();
  RegisterComponent<AreaTargetterComponent>();
  RegisterComponent<DamageOnAreaComponent>();
  RegisterComponent<HealOnAreaComponent>();
  RegisterComponent<AddComponentOnAreaComponent>();

  RegisterComponent<NavigationAgentComponent>();
  RegisterComponent<NavigationBlockerComponent>();
  RegisterComponent<JumpComponent>();
  RegisterComponent<FlockMemberComponent>();
  RegisterComponent<UnitBrainComponent>();
  RegisterComponent<TriggerBrainComponent>();
  RegisterComponent<ActivationDelayComponent>();
  RegisterComponent<TauntComponent>();
  RegisterComponent<NonTargetableComponent>();
  // Finding targets is a component of its own, apart from the weapon. TurretComponent::Check asks
  // for a target finder for that reason. The common base, BaseTargetFinder, is not registered
  // itself.
  RegisterComponent<MeleeUnitTargetFinderComponent>();
  RegisterComponent<WallDestroyMeleeUnitTargetFinderComponent>();
  RegisterComponent<RangedUnitTargetFinderComponent>();
  RegisterComponent<TurretTargetFinderComponent>();
  RegisterComponent<ProximityTargetFinderComponent>();

  RegisterComponent<StunnedComponent>();
  RegisterComponent<SlowedComponent>();
  RegisterComponent<FrenziedComponent>();
  RegisterComponent<UnluckyComponent>();
  RegisterComponent<DenseComponent>();
  RegisterComponent<RageComponent>();
  RegisterComponent<RegenerationComponent>();
  RegisterComponent<TachyonTerminationComponent>();
  // The spelling is that of the class and its header, so it has to stay the same in all three
  // places.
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
  // The concrete dynamos are registered one by one. BaseDynamoComponent serves only for lookups
  // and has no call here; the same goes for BaseLeechComponent and the two leeches below.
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

  // The objectives and behaviours lack the usual suffix but go through the same template, so they
  // have to meet the same requirements as the other components.
  RegisterComponent<ObjectiveDestroyGates>();
  RegisterComponent<ObjectiveInactivity>();
  RegisterComponent<ObjectiveOutOfUnits>();
  RegisterComponent<ObjectiveTime>();
  RegisterComponent<OverrideCritMultiplierBehaviour>();
  RegisterComponent<QuantumGateComponent>();
  RegisterComponent<QuantumRushBehaviour>();
  RegisterComponent<RandomGateSpawnBehaviour>();
}

}  // namespace game
