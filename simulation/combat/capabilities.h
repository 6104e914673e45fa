// What others ask of whatever attacks, shoots, or covers an area.
#pragma once

#include "base/event.h"
#include "simulation/combat/impact_data.h"
#include "simulation/match/recordable.h"
#include "simulation/math/fixed_vectors.h"

namespace game {

/// An attack that is prepared, and only has to begin.
struct Attack {
  Fixed Duration;  // before the next one may begin, in the attacker's own time
  GameAction Execute;
};

/// What a mind attacks with. There is one attack at a time: the next one takes the place of the last.
class IAttackComponent {
 public:
  /// How near the target has to be.
  virtual Fixed Range() const = 0;
  /// Chooses how to attack the target, which may draw random numbers, but starts nothing.
  virtual Attack CreateAttack(Entity* target) = 0;
  /// Gives up the attack that has begun: what it hasn't hit yet, it doesn't hit.
  virtual void Interrupt() = 0;
};

/// Something that can be turned towards a target.
class IAimable {
 public:
  /// Turns as far as the time allows. True if that was enough.
  virtual bool AimAt(const Entity* target, Fixed deltaTime) = 0;
};

class IAreaEffect {
 public:
  virtual Fixed GetRadius(int32_t level) const = 0;
};

/// Tells about each of its hits, after the damage is done.
class IDamageDealer {
 public:
  Event<IDamageDealer*, const ImpactData&> Impact;
};

/// How a projectile leaves.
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
