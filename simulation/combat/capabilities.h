// What others ask of whatever attacks, shoots, or covers an area.
#pragma once

#include "simulation/combat/impact_data.h"
#include "simulation/entities/event.h"
#include "simulation/math/fixed.h"

namespace game {

class IAttackComponent {
 public:
  /// How near the target has to be.
  virtual Fixed Range() const = 0;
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

class IProjectileSpawner {
 public:
  virtual Fixed ProjectileGravity() const = 0;
  virtual Fixed ProjectileSpeed() const = 0;
  virtual Fixed ProjectileMaxFlightTime() const = 0;
};

}  // namespace game
