#include "simulation/navigation/target_finder_components.h"

#include <fmt/format.h>

#include <cstdlib>
#include <functional>

#include "simulation/combat/ranged_unit_component.h"
#include "simulation/combat/trajectory_utils.h"
#include "simulation/combat/turret_component.h"
#include "simulation/entities/data_check.h"
#include "simulation/entities/description_writer.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/type_cache.h"
#include "simulation/match/faction.h"
#include "simulation/match/faction_member_component.h"
#include "simulation/navigation/navigation_agent_component.h"
#include "simulation/navigation/target_candidates.h"
#include "simulation/sieges/zoziz_settings.h"

namespace game {

class QuantumGateComponent;
class TechComponent;

namespace {

bool AskFor(const BaseTargetFinder::TargetList& targets, const ComponentType& type) {
  return std::ranges::any_of(targets, [&](const core::Target& target) {
    return std::ranges::any_of(target.requirements(), [&](const core::TargetRequirement& requirement) {
      return TypeCache::Get(requirement.scomponenttype()) == &type;
    });
  });
}

/// The localisation key of the text that describes the finder's targets.
std::string AttackTargetTerm(const BaseTargetFinder& finder) {
  const BaseTargetFinder::TargetList& targets = finder.Targets();
  const bool isFriendly = finder.FactionType() == core::Friendlies;
  if (AskFor(targets, component_type<IUnit>)) {
    return isFriendly ? "unitinspector_stat_attacktarget_friendly_units" : "unitinspector_stat_attacktarget_ground";
  }
  if (AskFor(targets, component_type<TechComponent>)) {
    return isFriendly ? "unitinspector_stat_attacktarget_friendly_mechanical"
                      : "unitinspector_stat_attacktarget_mechanical";
  }
  if (AskFor(targets, component_type<QuantumGateComponent>)) return "unitinspector_stat_attacktarget_gate";
  return "unitinspector_stat_attacktarget_ground";
}

}  // namespace

void BaseTargetFinder::Update() {
  if (!IsGrounded(Owner()) && !IsMounted(Owner())) return;
  if (frame_ < 0) Begin();
  if (IsFrenzied(Owner()) != isFrenzied_) {
    isFrenzied_ = !isFrenzied_;
    SetCurrentTarget(nullptr);
  }
  if (frame_++ % TargetUpdateInterval() == 0) SetCurrentTarget(FindTarget());
}

void BaseTargetFinder::Begin() {
  // Derive the phase from the position, to spread the units' searches over different frames.
  const Fixed3 position = GetPosition(Owner());
  frame_ = std::abs((Fixed::FloorToInt(position.X * 10) + Fixed::FloorToInt(position.Z * 10)) % TargetUpdateInterval());

  for (const core::Target& target : Targets()) targets_.emplace_back(target);
  std::ranges::stable_sort(targets_, std::greater(), &Target::Priority);
}

Entity* BaseTargetFinder::FindTarget() {
  if (!SceneEntities()) return nullptr;
  const Fixed3 here = GetPosition(Owner());
  const Fixed radius = ZozizSettings()->BattlefieldRadius();
  const Fixed sqrRadius = radius * radius;
  const int64_t bonus = HighestBonus();
  const int64_t highestRule = targets_.empty() ? -1 : targets_.front().Priority();

  Entity* best = nullptr;
  int64_t bestPriority = 0;
  Fixed bestDistance = Fixed::MaxValue;
  std::vector<TargetCandidate> buffer;
  for (const TargetCandidate& each : GetCandidates(&buffer)) {
    const Fixed3 position = each.Position();
    const Fixed3 offset = position - here;
    const Fixed distance = offset.XZ().SqrMagnitude();
    // On equal priority the nearer candidate wins; on equal distance too, the earlier one.
    const int64_t atLeast = distance < bestDistance ? bestPriority : bestPriority + 1;
    if (atLeast - bonus > highestRule && !each.IsTaunt) continue;
    const Candidate candidate{each.Unit, offset, distance, each.IsTaunt};
    const int64_t rated = GetRulePriority(candidate, atLeast - bonus);
    if (rated < 0 || each.Unit == Owner() || position.XZ().SqrMagnitude() > sqrRadius) continue;
    const int64_t priority = RateTarget(candidate, rated, atLeast);
    if (priority < atLeast) continue;
    best = each.Unit;
    bestPriority = priority;
    bestDistance = distance;
  }
  return best;
}

const std::vector<TargetCandidate>& BaseTargetFinder::GetCandidates(std::vector<TargetCandidate>* buffer) const {
  if (!Faction() || isFrenzied_ || FactionType() == core::Both) {
    TargetCandidates::List(*SceneEntities(), buffer);
    return *buffer;
  }
  return FactionType() == core::Friendlies ? Faction()->Candidates() : Faction()->OpposingCandidates();
}

int64_t BaseTargetFinder::GetRulePriority(const Candidate& candidate, int64_t atLeast) const {
  if (candidate.IsTaunt && IsTaunted(candidate.Unit, candidate.SqrDistance)) return TAUNT_PRIORITY;
  for (const Target& target : targets_) {
    if (target.Priority() < 0 || target.Priority() < atLeast) break;
    if (candidate.SqrDistance < target.SqrRange() && target.Match(candidate.Unit, Owner())) return target.Priority();
  }
  return -1;
}

void BaseTargetFinder::SetCurrentTarget(Entity* target) {
  Follow(target);
  if (target == currentTarget_) return;
  currentTarget_ = target;
  currentTargetId_ = target ? target->UID() : "";
  Changed.Raise(this);
}

void BaseTargetFinder::Follow(Entity* target) {
  auto* member = target ? target->TryGetComponent<FactionMemberComponent>() : nullptr;
  if (target == followed_ && member == followedMember_) return;  // most searches find the same target again
  if (followed_) followed_->Departed.Remove<&BaseTargetFinder::OnTargetDeparted>(this);
  if (followedMember_) followedMember_->FactionChanged.Remove<&BaseTargetFinder::OnTargetFactionChanged>(this);
  followed_ = target;
  followedMember_ = member;
  if (followed_) followed_->Departed.Add<&BaseTargetFinder::OnTargetDeparted>(this);
  if (followedMember_) followedMember_->FactionChanged.Add<&BaseTargetFinder::OnTargetFactionChanged>(this);
}

void BaseTargetFinder::SetFaction(game::Faction* faction) {
  IFactionObserver::SetFaction(faction);
  SetCurrentTarget(nullptr);
}

void BaseTargetFinder::Dispose() {
  SetSceneEntities(nullptr);
  Follow(nullptr);
}

NavigationAgentComponent* MeleeTargetFinder::Agent() {
  if (!agent_) agent_ = Owner()->TryGetComponent<NavigationAgentComponent>();
  return agent_;
}

int64_t MeleeTargetFinder::RateTarget(const Candidate& candidate, int64_t priority, int64_t atLeast) {
  return priority >= atLeast && !IsMounted(candidate.Unit) && Agent()->CanReach(candidate.Unit) ? priority : -1;
}

Entity* WallDestroyMeleeUnitTargetFinderComponent::FindTarget() {
  Entity* target = TargetFinderOf::FindTarget();
  const INavigationBlocker* wall = target ? Agent()->GetDestructableBlocker(target) : nullptr;
  return wall ? wall->Owner() : target;
}

int64_t RangedUnitTargetFinderComponent::RateTarget(const Candidate& candidate, int64_t priority, int64_t atLeast) {
  if (!agent_) agent_ = Owner()->TryGetComponent<NavigationAgentComponent>();
  if (!ranged_) ranged_ = Owner()->TryGetComponent<RangedUnitComponent>();
  if (CanHit(candidate)) return priority + PRIORITY_BUMP_FOR_TARGETS_INRANGE;
  if (priority < atLeast) return -1;
  if (agent_->CanReach(candidate.Unit)) return priority;
  return IsMounted(candidate.Unit) ? 0 : -1;
}

bool RangedUnitTargetFinderComponent::CanHit(const Candidate& candidate) const {
  return candidate.SqrDistance <= ranged_->Range() * ranged_->Range() &&
         ProjectileSpawnerUtils::CanHit(*ranged_, candidate.Unit, *PhysicsSystem());
}

int64_t TurretTargetFinderComponent::RateTarget(const Candidate& candidate, int64_t priority, int64_t atLeast) {
  if (!turret_) turret_ = Owner()->TryGetComponent<TurretComponent>();
  if (priority < atLeast || !IsInRange(candidate)) return -1;
  return ProjectileSpawnerUtils::CanHit(*turret_, candidate.Unit, *PhysicsSystem()) ? priority : -1;
}

bool TurretTargetFinderComponent::IsInRange(const Candidate& candidate) const {
  const Fixed sqrDistance = candidate.Offset.SqrMagnitude();
  return turret_->MinRange() * turret_->MinRange() <= sqrDistance &&
         sqrDistance <= turret_->MaxRange() * turret_->MaxRange();
}

int64_t ProximityTargetFinderComponent::RateTarget(const Candidate& candidate, int64_t priority, int64_t) {
  if (!attackComponent_) attackComponent_ = Owner()->TryGetComponent<IAttackComponent>();
  const Fixed range = attackComponent_->Range();
  return candidate.Offset.SqrMagnitude() <= range * range ? priority : -1;
}

// The finders use these components without null checks, so they are validated here.

void RequireTargetFinder(DataCheck* check) {
  check->Require(check->Unit().HasComponent<BaseTargetFinder>(), "", "needs a target finder");
}

void BaseTargetFinder::Check(DataCheck* check) const {
  for (int i = 0; i < Targets().size(); ++i) {
    for (int j = 0; j < Targets()[i].requirements_size(); ++j) {
      check->AdviseTypeName(fmt::format("sTargets[{}].requirements[{}].sComponentType", i, j),
                            Targets()[i].requirements(j).scomponenttype());
    }
  }
}

void MeleeTargetFinder::Check(DataCheck* check) const {
  BaseTargetFinder::Check(check);
  check->Require(check->Unit().HasComponent<NavigationAgentComponent>(), "", "needs a NavigationAgentComponent");
}

void RangedUnitTargetFinderComponent::Check(DataCheck* check) const {
  BaseTargetFinder::Check(check);
  check->Require(check->Unit().HasComponent<NavigationAgentComponent>(), "", "needs a NavigationAgentComponent");
  check->Require(check->Unit().HasComponent<RangedUnitComponent>(), "", "needs a RangedUnitComponent");
}

void TurretTargetFinderComponent::Check(DataCheck* check) const {
  BaseTargetFinder::Check(check);
  check->Require(check->Unit().HasComponent<TurretComponent>(), "", "needs a TurretComponent");
}

void ProximityTargetFinderComponent::Check(DataCheck* check) const {
  BaseTargetFinder::Check(check);
  check->Require(check->Unit().HasComponent<IAttackComponent>(), "", "needs an attack");
}

void BaseTargetFinder::Describe(DescriptionWriter* writer) const {
  writer->AddText(ComponentStats::AttackTarget, "unitinspector_stat_attacktarget", AttackTargetTerm(*this));
}

}  // namespace game
