#include "client/units/components_display.h"

#include <utility>

#include "base/log.h"
#include "client/content/documents.h"
#include "client/player/units/unit_lookups.h"
#include "schemas/configuration.pb.h"
#include "simulation/abilities/ability_units.h"
#include "simulation/abilities/add_component_on_hit_component.h"
#include "simulation/abilities/cooldown_modifiers.h"
#include "simulation/abilities/door_component.h"
#include "simulation/abilities/entity_spawner_component.h"
#include "simulation/abilities/timed_components.h"
#include "simulation/combat/add_components_attack_component.h"
#include "simulation/combat/area_effects.h"
#include "simulation/combat/area_targetter_component.h"
#include "simulation/combat/damage_on_death_component.h"
#include "simulation/combat/health_component.h"
#include "simulation/combat/melee_unit_component.h"
#include "simulation/combat/ranged_unit_component.h"
#include "simulation/combat/turret_component.h"
#include "simulation/combat/zoziz_engine_component.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/entity_library.h"
#include "simulation/navigation/navigation_agent_component.h"
#include "simulation/navigation/target_finder_components.h"
#include "simulation/units/deployment_components.h"

namespace game {
namespace {

/// A mine spawns an area that gives a component. Nothing sensible goes deeper, but downloaded data might go in circles.
constexpr int MAX_DEPTH = 4;

template <class T>
const IComponentDescription* Source(const Entity& entity) {
  return entity.TryGetComponent<T>();
}

constexpr StatSource INSPECTED_UNIT[] = {
    Source<InventoryUnitComponent>,
    Source<DeployCooldownComponent>,
    Source<HealthComponent>,
    Source<MeleeUnitComponent>,
    Source<SupportUnitAttackComponent>,
    Source<RangedUnitComponent>,
    Source<ZozizEngineComponent>,
    Source<TurretComponent>,
    Source<AreaTargetterComponent>,
    Source<SpawnTriggerUnitComponent>,
    Source<DamageOnAreaComponent>,
    Source<AddComponentOnAreaComponent>,
    Source<AddComponentsAttackComponent>,
    Source<SingularityPylonComponent>,
    Source<EntitySpawnerComponent>,
    Source<DamageOnDeathComponent>,
    Source<NavigationAgentComponent>,
    Source<BaseTargetFinder>,
    Source<AddComponentOnHitComponent>,
};
constexpr StatSource UNIT[] = {
    Source<HealthComponent>,          Source<MeleeUnitComponent>,        Source<RangedUnitComponent>,
    Source<ZozizEngineComponent>,     Source<SpawnTriggerUnitComponent>, Source<DamageOnAreaComponent>,
    Source<NavigationAgentComponent>, Source<BaseTargetFinder>,
};
constexpr StatSource POWER[] = {
    Source<DeployCooldownComponent>, Source<AreaTargetterComponent>,      Source<DamageOnAreaComponent>,
    Source<HealOnAreaComponent>,     Source<AddComponentOnAreaComponent>,
};
constexpr StatSource FORTRESS[] = {Source<HealthComponent>, Source<DoorComponent>};

bool IsNameOfEffect(const ComponentStat& stat) {
  const auto* text = std::get_if<ComponentStatText>(&stat);
  return text && text->NameTerm == "Components/stat_component";
}

}  // namespace

void ComponentsDisplay::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("collectionDisplay", collectionDisplay_);
  fields.Add("effectsDisplay", effectsDisplay_);
}

void ComponentsDisplay::OnDataChanged() {
  std::vector<ComponentStat> stats;
  if (data_) stats = GetStatsForEntity(*data_);
  std::vector<ComponentStat> effects;
  if (effectsDisplay_) {
    // The row of an effect has its name already.
    std::erase_if(stats, IsNameOfEffect);
    const auto isEffect = [](const ComponentStat& stat) {
      return std::holds_alternative<ComponentStatComponent>(stat);
    };
    std::ranges::copy_if(stats, std::back_inserter(effects), isEffect);
    std::erase_if(stats, isEffect);
    effectsDisplay_->Owner().SetActive(!effects.empty());
    effectsDisplay_->ShowStats(std::move(effects));
  }
  collectionDisplay_->ShowStats(std::move(stats));
}

std::vector<ComponentStat> ComponentsDisplay::GetStatsForEntity(const Entity& entity) const {
  std::vector<ComponentStat> stats;
  if (const Entity* described = GetDescribedEntity(entity)) AddStats(*described, GetLevel(&entity), 0, &stats);
  for (ComponentStat& stat : stats) {
    std::visit([&](auto& each) { each.DisplayNextLevel = ShowsNextLevelStats(entity); }, stat);
  }
  return stats;
}

void ComponentsDisplay::AddStats(const Entity& entity, int32_t level, int depth,
                                 std::vector<ComponentStat>* stats) const {
  const auto library = GetDocument<EntityLibrary>();
  for (const StatSource find : StatsToDisplay()) {
    const IComponentDescription* source = find(entity);
    if (!source) continue;
    for (ComponentStat& stat : source->GetDescription(level, -1).ComponentStats) {
      const auto* other = std::get_if<ComponentStatEntity>(&stat);
      if (!other) {
        stats->push_back(std::move(stat));
        continue;
      }
      const Entity* named = library->Get(other->Value);
      if (!named) continue;
      if (!other->NameTerm.empty()) {
        stats->push_back(ComponentStatText{*other, GetName(named)});
      } else if (depth < MAX_DEPTH) {
        AddStats(*named, level, depth + 1, stats);
      }
    }
  }
  // A blueprint can be nothing but the effects that a unit gives to others.
  for (const BaseStatusEffect* effect : entity.GetComponents<BaseStatusEffect>()) {
    if (depth == 0 || !ComponentAs<IComponentDescription>(effect)) continue;
    ComponentStatComponent given;
    given.Value = effect->Clone();
    given.OwnerLevel = level;
    stats->push_back(std::move(given));
  }
}

std::span<const StatSource> UnitInspectComponentsDisplay::StatsToDisplay() const { return INSPECTED_UNIT; }

bool UnitInspectComponentsDisplay::ShowsNextLevelStats(const Entity& entity) const {
  return IsUpgradeAvailable(&entity, GetDocument<core::GameConfig>()->unitupgrades());
}

std::span<const StatSource> UnitComponentsDisplay::StatsToDisplay() const { return UNIT; }

std::span<const StatSource> PowerComponentsDisplay::StatsToDisplay() const { return POWER; }

const Entity* PowerComponentsDisplay::GetDescribedEntity(const Entity& entity) const {
  if (!IsHero(&entity)) {
    Log::Warning("[PowerComponentsDisplay] tried to describe a Power for entity {0} who is not Chosen!", entity.UID());
    return &entity;
  }
  return GetDocument<EntityLibrary>()->Get(GetPower(&entity, GetRank(&entity)).value_or(""));
}

std::span<const StatSource> FortressComponentsDisplay::StatsToDisplay() const { return FORTRESS; }

}  // namespace game
