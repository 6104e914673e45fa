#include "simulation/component_list.h"

#include "simulation/entities/blueprint_components.h"
#include "simulation/entities/component_registry.h"
#include "simulation/match/faction_member_component.h"
#include "simulation/match/preview_components.h"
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

void RegisterComponents() {
  RegisterComponent<InstanceComponent>();
  RegisterComponent<CloneComponent>();

  RegisterComponent<PreviewGraphicComponent>();
  RegisterComponent<PreviewInfoComponent>();

  RegisterComponent<TransformComponent>();
  RegisterComponent<BoxColliderComponent>();
  RegisterComponent<CapsuleColliderComponent>();
  RegisterComponent<SphereColliderComponent>();

  RegisterComponent<LevelComponent>();
  RegisterComponent<UpgradableComponent>();

  RegisterComponent<FactionMemberComponent>();

  RegisterComponent<ObjectiveDestroyGates>();
  RegisterComponent<ObjectiveInactivity>();
  RegisterComponent<ObjectiveOutOfUnits>();
  RegisterComponent<ObjectiveTime>();
  RegisterComponent<OverrideCritMultiplierBehaviour>();
  RegisterComponent<QuantumGateComponent>();
  RegisterComponent<QuantumRushBehaviour>();
  RegisterComponent<RandomGateSpawnBehaviour>();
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
}

}  // namespace game
