/*
 * Registers the component types of units with the component registry, with one call for each type.
 * RegisterComponent is a template that takes the type itself, so the headers that define the types
 * are included above. The order of the calls is significant at least at the start, as the note on
 * LevelComponent explains.
 */
#include "simulation/component_list.h"

#include "simulation/entities/component_registry.h"
#include "simulation/units/cleanup_component.h"
#include "simulation/units/collection_components.h"
#include "simulation/units/deployment_components.h"
#include "simulation/units/hero_components.h"
#include "simulation/units/level_component.h"
#include "simulation/units/mount_component.h"
#include "simulation/units/name_components.h"
#include "simulation/units/unit_tags.h"

namespace game {

void RegisterUnitComponents() {
  // Whoever moves or removes this call must keep some other type ahead of LevelComponent.
  RegisterComponent<UpgradableComponent>();
  // Not the first: an entity would then remember either its level or its transform (see Entity::findings_), and each
  // blow asks for both.
  RegisterComponent<LevelComponent>();
  RegisterComponent<DeployCooldownComponent>();
  RegisterComponent<InventoryUnitComponent>();
  RegisterComponent<GroupDeployComponent>();
  RegisterComponent<DeployBlockerComponent>();
  // This call and the next four, up to WeightComponent, cover the types declared in
  // collection_components.h.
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
