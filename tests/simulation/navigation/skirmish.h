// A crowded battle with all kinds of target finders, and a naive reference implementation of target selection.
#pragma once

#include "schemas/navigation.pb.h"
#include "schemas/units.pb.h"
#include "simulation/combat/ranged_unit_component.h"
#include "simulation/combat/trajectory_utils.h"
#include "simulation/combat/turret_component.h"
#include "simulation/math/rng.h"
#include "simulation/navigation/navigation_agent_component.h"
#include "simulation/navigation/target_components.h"
#include "simulation/navigation/target_finder_components.h"
#include "simulation/units/mount_component.h"
#include "simulation/units/unit_tags.h"
#include "tests/simulation/battle.h"

namespace game {

// Weapons with a given range.

inline core::MeleeUnitComponent Sword(Fixed range) {
  core::MeleeUnitComponent sword;
  *sword.mutable_sattackrange() = ToStored(range);
  return sword;
}
// Speed times flight time is 20 * 3 = 60, far more than the ranges of 10 and 15 that the tests ask
// for.
inline core::RangedUnitComponent Bow(Fixed range) {
  core::RangedUnitComponent bow;
  *bow.mutable_sattackrange() = ToStored(range);
  *bow.mutable_sprojectilespeed() = ToStored(20);
  *bow.mutable_sprojectiledata()->mutable_smaxflighttime() = ToStored(3);
  return bow;
}
// Targets nearer than minRange are out of reach, as are those beyond maxRange.
inline core::TurretComponent Ballista(Fixed minRange, Fixed maxRange) {
  core::TurretComponent ballista;
  *ballista.mutable_sminrange() = ToStored(minRange);
  *ballista.mutable_smaxrange() = ToStored(maxRange);
  *ballista.mutable_sprojectilespeed() = ToStored(20);
  *ballista.mutable_sprojectiledata()->mutable_smaxflighttime() = ToStored(3);
  return ballista;
}

/// A target rule that requires a component of this type.
inline core::Target Wish(const std::string& type, int32_t priority, Fixed range = 0) {
  // The default range of 0 means no limit: the tests expect such targets to be chosen from far
  // away.
  core::Target target;
  target.add_requirements()->set_scomponenttype("Game.Core." + type);
  target.set_priority(priority);
  *target.mutable_srange() = ToStored(range);
  return target;
}
// With the default interval of 1 the finder searches at every update.
template <class Finder>
Finder Seeking(std::initializer_list<core::Target> targets, int32_t interval = 1) {
  Finder finder;
  finder.mutable_stargets()->Assign(targets.begin(), targets.end());
  finder.set_updateinterval(interval);
  return finder;
}

/// Defenders in a fortress, and attackers around it. Each unit is of a random kind.
struct Skirmish : Battle {
  // These names have to match the blueprints below, and their number has to match the bound in
  // Pick.
  static constexpr const char* KINDS[] = {"swordsman", "ram", "archer", "turret", "mine"};

  Skirmish(int unitsOnEachSide, int32_t seed)
      : Battle({
            StoredEntity("wall", Body(1), Health(100), core::NavigationBlockerComponent()),
            Unit<core::MeleeUnitTargetFinderComponent>("swordsman", Sword(1), core::NavigationAgentComponent()),
            Unit<core::WallDestroyMeleeUnitTargetFinderComponent>("ram", Sword(1), core::NavigationAgentComponent()),
            Unit<core::RangedUnitTargetFinderComponent>("archer", Bow(15), core::NavigationAgentComponent()),
            Unit<core::TurretTargetFinderComponent>("turret", Ballista(4, 20)),
            Unit<core::ProximityTargetFinderComponent>("mine", Sword(6)),
        }),
        random(seed) {
    // 13 places on each of four sides, 2 apart, make 52. The one at (13, 0, 0) stays empty as a
    // gate, so 51 walls are placed.
    for (int32_t i = -12; i <= 12; i += 2) {
      for (const Fixed3 place : {Fixed3(i, 0, 13), Fixed3(i, 0, -13), Fixed3(13, 0, i), Fixed3(-13, 0, i)}) {
        if (place != Fixed3(13, 0, 0)) Place("wall", &Defenders, place);
      }
    }
    // Attackers may land outside the battlefield's circle, for example at (40, 0, 45), and must
    // then be ignored. Defenders get a height of up to 2, so that distances on the ground and in
    // space differ.
    for (int i = 0; i < unitsOnEachSide; ++i) {
      units.push_back(Place(Pick(), &Attackers, {Draw(-40, 40), 0, Draw(15, 45)}));
      units.push_back(Place(Pick(), &Defenders, {Draw(-11, 11), Draw(0, 2), Draw(-11, 11)}));
    }
    // The traits are drawn independently, so one unit can have several. About one in five is a
    // TechComponent holder, one in ten is mounted, one in ten can't be targeted and one in forty
    // taunts.
    for (Entity* unit : units) {
      if (Draw(0, 10) < 2) unit->AddComponent<TechComponent>();
      if (Draw(0, 10) < 1) unit->AddComponent<MountedComponent>();
      if (Draw(0, 10) < 1) unit->AddComponent<NonTargetableComponent>();
      if (Draw(0, 40) < 1) GiveTaunt(unit, 8);
    }
  }

  /// The units of both factions.
  std::vector<Entity*> units;

 private:
  // All kinds share the same wishes, so that they differ only in what they can reach: walls come
  // last, then units, then holders of a TechComponent nearer than 20.
  template <class Finder, class Weapon, class... Others>
  static core::Entity Unit(const std::string& kind, const Weapon& weapon, const Others&... others) {
    return StoredEntity(
        kind, Body(1), weapon, others...,
        Seeking<Finder>({Wish("NavigationBlockerComponent", 0), Wish("IUnit", 1), Wish("TechComponent", 2, 20)}));
  }

  Fixed Draw(Fixed min, Fixed max) { return RNGUtils::RandomBetween(random, min, max); }
  // The upper bound has to be exclusive, as KINDS ends at index 4.
  const char* Pick() { return KINDS[RNGUtils::RandomBetween(random, 0, 5)]; }

  RNG random;
};

namespace plain {

// Returns the priority of a candidate for this finder, or -1 if it is not wanted or can't be
// attacked. The wishes and the taunt are settled first; then the unit's own parts decide whether
// and how it gets at the candidate.
inline int64_t Rate(const BaseTargetFinder& finder, const PhysicsSystem& physics, const Entity* candidate) {
  const Entity* self = finder.Owner();
  const Fixed3 way = GetPosition(candidate) - GetPosition(self);
  const Fixed onGround = way.XZ().SqrMagnitude();
  int64_t priority = -1;
  for (const core::Target& stored : finder.Targets()) {
    const Target target(stored);
    // The range of a wish is exclusive and measured on the ground, without the difference in
    // height.
    if (target.Match(candidate, self) && onGround < target.SqrRange()) {
      priority = std::max<int64_t>(priority, target.Priority());
    }
  }
  // A taunt replaces the priority from the wishes, even where none of them matched.
  if (IsTaunted(candidate, onGround)) priority = BaseTargetFinder::TAUNT_PRIORITY;
  if (priority < 0) return -1;

  const auto isWithin = [](Fixed sqrDistance, Fixed range) { return sqrDistance <= range * range; };
  const auto* agent = self->TryGetComponent<NavigationAgentComponent>();
  // The bow has to come before the agent, because an archer has both and would otherwise be rated
  // like a swordsman.
  if (const auto* bow = self->TryGetComponent<RangedUnitComponent>()) {
    if (isWithin(onGround, bow->Range()) && ProjectileSpawnerUtils::CanHit(*bow, candidate, physics)) {
      return priority + 1;
    }
    if (agent->CanReach(candidate)) return priority;
    // A mounted candidate that can neither be hit from here nor reached is still accepted, with
    // the lowest priority that counts.
    return IsMounted(candidate) ? 0 : -1;
  }
  if (const auto* turret = self->TryGetComponent<TurretComponent>()) {
    // Turrets measure in space, not on the ground. A candidate exactly at the minimum or maximum
    // range is in range.
    const bool isNear = way.SqrMagnitude() < turret->MinRange() * turret->MinRange();
    const bool isInRange = !isNear && isWithin(way.SqrMagnitude(), turret->MaxRange());
    return isInRange && ProjectileSpawnerUtils::CanHit(*turret, candidate, physics) ? priority : -1;
  }
  if (agent) return !IsMounted(candidate) && agent->CanReach(candidate) ? priority : -1;
  // Units without a bow, turret or agent, such as the mine, can't move, so the candidate must
  // already be within the range of their weapon.
  return isWithin(way.SqrMagnitude(), self->TryGetComponent<IAttackComponent>()->Range()) ? priority : -1;
}

/// Fully rates every opponent.
inline Entity* FindTarget(const BaseTargetFinder& finder, const PhysicsSystem& physics) {
  Entity* best = nullptr;
  // Starting at 0 with the greatest distance rejects each negative rating but accepts a first
  // candidate of priority 0.
  int64_t bestPriority = 0;
  Fixed bestDistance = Fixed::MaxValue;
  const Fixed radius = finder.ZozizSettings()->BattlefieldRadius();
  for (Entity* candidate : *finder.Faction()->OpposingFactionMembers()) {
    const Fixed2 place = GetPosition(candidate).XZ();
    // The battlefield is a circle around the origin, and its edge belongs to it.
    if (!IsTargetable(candidate) || place.SqrMagnitude() > radius * radius) continue;
    const int64_t priority = Rate(finder, physics, candidate);
    const Fixed distance = (place - GetPosition(finder.Owner()).XZ()).SqrMagnitude();
    // At equal priority only a strictly nearer candidate takes over, so of two equals the one
    // listed first stays.
    if (priority < bestPriority || (priority == bestPriority && distance >= bestDistance)) continue;
    best = candidate;
    bestPriority = priority;
    bestDistance = distance;
  }
  INavigationBlocker* wall = nullptr;
  // This kind of finder aims at the wall that stands in the way to its choice. If there is none,
  // it returns the choice itself.
  if (best && finder.Type().Is(component_type<WallDestroyMeleeUnitTargetFinderComponent>)) {
    wall = finder.Owner()->TryGetComponent<NavigationAgentComponent>()->GetDestructableBlocker(best);
  }
  return wall ? wall->Owner() : best;
}

}  // namespace plain

}  // namespace game
