// Queries for an entity's names, graphics, level, rank and deployment data.
#include "simulation/entities/blueprint_components.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/units/collection_components.h"
#include "simulation/units/deployment_components.h"
#include "simulation/units/hero_components.h"
#include "simulation/units/mount_component.h"
#include "simulation/units/name_components.h"

namespace game {
namespace {

/// Calls the getter on the entity's T. Returns nullopt if the entity has no T.
template <class T, class Answer>
std::optional<std::decay_t<Answer>> Ask(const Entity* entity, Answer (T::*getter)() const) {
  const T* component = entity->TryGetComponent<T>();
  if (!component) return std::nullopt;
  // The optional holds a decayed type, so a getter that returns a reference has its value copied,
  // and the answer doesn't depend on the component's lifetime.
  return (component->*getter)();
}

}  // namespace

std::string GetDebugName(const Entity* entity) {
  return Ask(entity, &DebugNameComponent::DebugName).value_or(entity->UID());
}
void SetDebugName(Entity* entity, const std::string& name) {
  RequireComponent<DebugNameComponent>(entity)->SetDebugName(name);
}
std::string GetOriginalEntityUID(const Entity* entity) {
  // An entity without a CloneComponent counts as its own original.
  return Ask(entity, &CloneComponent::OriginalEntityUID).value_or(entity->UID());
}
std::optional<std::string> GetBlueprint(const Entity* entity) { return Ask(entity, &InstanceComponent::Blueprint); }
void SetBlueprint(Entity* entity, const Entity* blueprint) {
  RequireComponent<InstanceComponent>(entity)->SetBlueprint(blueprint ? blueprint->UID() : "");
}
std::string GetName(const Entity* entity) { return Ask(entity, &NameComponent::Name).value_or(""); }
std::string GetDescription(const Entity* entity) {
  return Ask(entity, &DescriptionComponent::Description).value_or("");
}
std::string GetSubtitle(const Entity* entity) { return Ask(entity, &SubtitleComponent::Subtitle).value_or(""); }
std::string GetIcon(const Entity* entity) { return Ask(entity, &IconComponent::Icon).value_or(""); }
std::string GetGachaModel(const Entity* entity) { return Ask(entity, &GachaModelComponent::Model).value_or(""); }
std::optional<std::string> GetNameBase(const Entity* entity) {
  constexpr std::string_view SUFFIX = "_name";
  std::optional<std::string> name = Ask(entity, &NameComponent::Name);
  // Cuts the suffix only at the end: "raiders_name" becomes "raiders", while "raiders" stays as it
  // is. Without a NameComponent the result is nullopt.
  if (name && name->ends_with(SUFFIX)) name->resize(name->size() - SUFFIX.size());
  return name;
}
std::optional<std::string> GetGraphic(const Entity* entity) { return Ask(entity, &GraphicComponent::Graphic); }
void SetGraphic(Entity* entity, const std::string& graphic) {
  RequireComponent<GraphicComponent>(entity)->SetGraphic(graphic);
}

// LevelComponent never reports less than 1, so 0 means that the entity has no level.
int32_t GetRuntimeLevel(const Entity* entity) { return Ask(entity, &LevelComponent::Level).value_or(0); }
void SetRuntimeLevel(Entity* entity, int32_t level) { RequireComponent<LevelComponent>(entity)->SetLevel(level); }
int32_t GetMaxLevel(const Entity* entity) { return Ask(entity, &UpgradableComponent::MaxLevel).value_or(1); }

core::House GetHouse(const Entity* entity) {
  // A null entity is allowed here and has NoHouse.
  return entity ? Ask(entity, &HouseMemberComponent::House).value_or(core::NoHouse) : core::NoHouse;
}
core::RarityType GetRarityType(const Entity* entity) {
  return Ask(entity, &RarityComponent::Rarity).value_or(core::NoRarity);
}
int32_t GetWeight(const Entity* entity) { return Ask(entity, &WeightComponent::Weight).value_or(1); }

int32_t GetDeployAmount(const Entity* entity) { return Ask(entity, &InventoryUnitComponent::DeployAmount).value_or(0); }
Fixed GetDeployCooldown(const Entity* entity, int32_t level) {
  const auto* cooldown = entity->TryGetComponent<DeployCooldownComponent>();
  return cooldown ? cooldown->GetCooldown(level) : 0;
}
std::vector<Fixed3> GetDeploymentOffsets(const Entity* entity) {
  const auto* group = entity->TryGetComponent<GroupDeployComponent>();
  // Without a group there is one copy, at the deployment point itself. A group whose list is empty
  // gives no offsets at all.
  return group ? group->DeploymentOffsets() : std::vector{Fixed3::Zero};
}
// The first source that applies wins: the blocker's radius, then the flock's, then the bounds. For
// the bounds the height is ignored, so extents of (2, 5, 3) give 3.
Fixed GetDeployRadiusSingleUnit(const Entity* entity) {
  if (const auto* blocker = entity->TryGetComponent<DeployBlockerComponent>()) return blocker->Radius();
  if (IsFlockMember(entity)) return GetFlockRadius(entity);
  const Fixed3 extents = GetBounds(entity).Extents;
  return Fixed::Max(extents.X, extents.Z);
}
// Adds half of each copy's horizontal distance from the deployment point to the radius of a single
// unit, and keeps the largest sum. With a single radius of 1 and offsets (3, 0, 4) and (0, 0, 2),
// the distances are 5 and 2, the sums 3.5 and 2, and the result is 3.5.
Fixed GetDeployRadius(const Entity* entity) {
  constexpr Fixed SQUAD_OFFSET_MULTIPLIER = Fixed::FromRaw(Fixed::ONE / 2);
  const Fixed single = GetDeployRadiusSingleUnit(entity);
  Fixed largest = 0;
  for (const Fixed3& offset : GetDeploymentOffsets(entity)) {
    largest = Fixed::Max(largest, single + offset.XZ().Magnitude() * SQUAD_OFFSET_MULTIPLIER);
  }
  return largest;
}
std::optional<std::string> GetMountedEntityID(const Entity* entity) {
  return Ask(entity, &MountComponent::EntityToMount);
}

// Keeps the empty ids of ranks without a power, so that an index in the copy is still the rank.
std::vector<std::string> GetPowers(const Entity* entity) {
  const auto* hero = entity->TryGetComponent<HeroComponent>();
  if (!hero) return {};
  return {hero->Powers().begin(), hero->Powers().end()};
}
std::optional<std::string> GetPower(const Entity* entity, int32_t rank) {
  const auto* hero = entity->TryGetComponent<HeroComponent>();
  // The list must not be empty below: the upper bound of the clamp would be -1, which is less than
  // its lower bound.
  if (!hero || hero->Powers().empty()) return std::nullopt;
  // With three powers, rank -1 gives the first and rank 7 the last. The id can be empty, which is
  // not the same as nullopt.
  return hero->Powers()[std::clamp(rank, 0, hero->Powers().size() - 1)];
}
bool HasPower(const Entity* entity, std::string_view powerId) {
  const auto* hero = entity->TryGetComponent<HeroComponent>();
  return hero && std::count(hero->Powers().begin(), hero->Powers().end(), powerId) > 0;
}

// Points to the component's list instead of copying it. Null means that the entity has no
// RankUpComponent.
const google::protobuf::RepeatedPtrField<core::RankUpRequirement>* GetRankUpRequirements(const Entity* entity) {
  const auto* ranks = entity->TryGetComponent<RankUpComponent>();
  return ranks ? &ranks->Requirements() : nullptr;
}
int32_t GetRank(const Entity* entity, int32_t level) {
  const auto* requirements = GetRankUpRequirements(entity);
  if (!requirements) return 0;
  // Counts the requirements from the start of the list whose unit level is below the given level.
  // With unit levels 5, 10 and 15, level 10 gives rank 1 and level 11 gives rank 2. The loop stops
  // at the first that isn't below, so the list has to be in ascending order.
  int32_t rank = 0;
  while (rank < requirements->size() && (*requirements)[rank].sunitlevel() < level) ++rank;
  return rank;
}

void AddComponentsFrom(Entity* entity, const Entity* source, const std::function<void(Component*)>& initialize) {
  for (const Component* component : source->GetComponents<Component>()) {
    // Skip the InstanceComponent: the inherited components are cloned anyway, and inheriting them as well would make
    // each one reappear when its clone is destroyed.
    if (!component->Type().Is(component_type<InstanceComponent>)) entity->AddComponentClone(*component, initialize);
  }
}

}  // namespace game
