#include "simulation/combat/area_targetter_component.h"

#include <algorithm>
#include <utility>

#include "simulation/abilities/component_filter.h"
#include "simulation/entities/data_check.h"
#include "simulation/entities/description_writer.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/faction.h"
#include "simulation/math/stored_fixed.h"

namespace game {
namespace {

/// Units before all others, then the nearest first.
void Sort(std::vector<ICollider3D*>* colliders, const Fixed2& center) {
  std::ranges::stable_sort(*colliders, {}, [&](const ICollider3D* collider) {
    const Entity* entity = collider->Owner();
    return std::pair(!IsUnit(entity), (center - GetPosition(entity).XZ()).SqrMagnitude());
  });
}

std::string TargetAreaTerm(core::FactionFilter faction) {
  switch (faction) {
    case core::Friendly:
      return "unitinspector_stat_areatarget_friendly";
    case core::Opponent:
      return "unitinspector_stat_areatarget_opponent";
    default:
      return "unitinspector_stat_areatarget_all";
  }
}

}  // namespace

Fixed AreaTargetterComponent::GetRadius(int32_t level) const {
  const Fixed radius = LevelComponent::GetValueForLevel(Stored().sradius(), level);
  return Owner() ? radius * GetUniformScale(Owner()) : radius;
}

std::vector<Entity*> AreaTargetterComponent::RefreshTargets() {
  cachedRadius_ = GetRadius(GetRuntimeLevel(Owner()));
  const Faction* faction = GetFaction(Owner());
  if (!faction) return {};
  std::vector<Entity*> targets = GetTargets(*PhysicsSystem(), GetPosition(Owner()), cachedRadius_, *faction);
  targets_.clear();
  for (const Entity* target : targets) targets_.push_back(target->UID());
  Changed.Raise(this);
  return targets;
}

std::vector<Entity*> AreaTargetterComponent::GetTargets(const game::PhysicsSystem& physics, const Fixed3& position,
                                                        Fixed radius, const Faction& faction) const {
  std::vector<ICollider3D*> colliders;
  physics.OverlapSphere(
      GetPotentialTargets(physics, faction), position, radius, true, &colliders, [this](const ICollider3D* collider) {
        return collider->Owner() != Owner() && PassesComponentFilter(collider->Owner(), Stored().scomponentfilter());
      });
  const size_t maxTargets = Stored().maxtargets() > 0 ? static_cast<size_t>(Stored().maxtargets()) : SIZE_MAX;
  if (colliders.size() > maxTargets) Sort(&colliders, position.XZ());

  std::vector<Entity*> targets;
  for (const ICollider3D* collider : colliders) {
    if (targets.size() == maxTargets) break;
    if (std::ranges::find(targets, collider->Owner()) == targets.end()) targets.push_back(collider->Owner());
  }
  return targets;
}

game::PhysicsSystem::Colliders AreaTargetterComponent::GetPotentialTargets(const game::PhysicsSystem& physics,
                                                                           const Faction& faction) const {
  switch (Stored().faction()) {
    case core::Friendly:
      return faction.Colliders();
    case core::Opponent:
      return faction.OpposingColliders();
    default:
      return physics.GetColliders(ColliderGroups::ID::All);
  }
}

void AreaTargetterComponent::CopyRuntime(const AreaTargetterComponent& from) {
  cachedRadius_ = from.GetRadius(from.Owner() ? GetRuntimeLevel(from.Owner()) : 0);
  targets_ = from.targets_;
}

void AreaTargetterComponent::Check(DataCheck* check) const {
  check->AdviseTypeName("sComponentFilter", Stored().scomponentfilter());
}

void AreaTargetterComponent::Describe(DescriptionWriter* writer) const {
  writer->AddNumber(ComponentStats::Radius, "unitinspector_stat_radius", Stored().sradius(), "0.##");
  writer->AddText(ComponentStats::TargetArea, "unitinspector_stat_areatarget", TargetAreaTerm(Stored().faction()));
}

}  // namespace game
