// Interfaces for components that attack, shoot or affect an area.
#pragma once

#include "base/event.h"
#include "simulation/combat/impact_data.h"
#include "simulation/match/recordable.h"
#include "simulation/math/fixed_vectors.h"

namespace game {

/// An attack that is prepared but not started.
struct Attack {
  Fixed Duration;  // until the next attack may start, before the attacker's time scale is applied
  GameAction Execute;
};

/// The weapon that a brain attacks with. Only one attack runs at a time: a new one replaces the current one.
class IAttackComponent {
 public:
  /// The maximum distance to the target.
  virtual Fixed Range() const = 0;
  /// Chooses how to attack the target, which may draw random numbers, but starts nothing.
  virtual Attack CreateAttack(Entity* target) = 0;
  /// Cancels the current attack, including its remaining hits.
  virtual void Interrupt() = 0;
};

/// Something that can be turned towards a target.
class IAimable {
 public:
  /// Turns towards the target for `deltaTime`. Returns true if it is now on target.
  virtual bool AimAt(const Entity* target, Fixed deltaTime) = 0;
};

class IAreaEffect {
 public:
  virtual Fixed GetRadius(int32_t level) const = 0;
};

/// Raises Impact for each of its hits, after the damage is dealt.
class IDamageDealer {
 public:
  Event<IDamageDealer*, const ImpactData&> Impact;
};

/// The launch parameters of a projectile.
struct LaunchInfo {
  Fixed3 Velocity;
  Fixed TravelTime;  // to the target, as planned
};

class IProjectileSpawner {
 public:
  virtual Entity* Owner() const = 0;
  /// Where a projectile for the target starts.
  virtual Fixed3 GetLaunchPoint(const Entity* target) const = 0;
  virtual LaunchInfo GetLaunchVelocity(const Fixed3& launchPoint, const Entity* target) const = 0;
  virtual Fixed ProjectileGravity() const = 0;
  virtual Fixed ProjectileSpeed() const = 0;
  virtual Fixed ProjectileMaxFlightTime() const = 0;
};

}  // namespace game
