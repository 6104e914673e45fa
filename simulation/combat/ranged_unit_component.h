#pragma once

#include <algorithm>

#include "schemas/weapons.pb.h"
#include "simulation/combat/attacker.h"
#include "simulation/entities/component_description.h"
#include "simulation/math/stored_fixed.h"
#include "simulation/units/unit_markers.h"

namespace game {

/// Shoots bursts of projectiles, each at the right moment of an animation.
class RangedUnitComponent final : public AttackerOf<RangedUnitComponent, core::RangedUnitComponent>,
                                  public IAttackComponent,
                                  public IComponentDescription,
                                  public IProjectileSpawner,
                                  public IUnit {
 public:
  struct ComponentStats {
    enum : int32_t { Dps = 1, Piercing = 2, AttackType = 4 };
  };

  Fixed Range() const override { return ToFixed(Stored().sattackrange()); }

  /// At least one shot.
  int32_t BurstSize() const { return std::max(1, Stored().burstsize()); }
  Fixed BurstInterval() const { return ToFixed(Stored().sburstinterval()); }
  // From one edge to the other, in radians.
  Fixed BurstSpreadAngleX() const { return ToFixed(Stored().sburstspreadanglex()) * Fixed::Deg2Rad; }
  Fixed BurstSpreadAngleY() const { return ToFixed(Stored().sburstspreadangley()) * Fixed::Deg2Rad; }

  Fixed3 ProjectileSpawnOffset() const { return ToFixed(Stored().sprojectileoffset()); }
  Fixed3 ProjectileSpawnOffsetHigh() const { return ToFixed(Stored().sprojectileoffsethigh()); }
  Fixed ProjectileSpeed() const override {
    return Fixed::Max(ToFixed(Stored().sprojectilespeed()), Fixed::SmallNumber);
  }
  Fixed ProjectileGravity() const override { return ToFixed(Stored().sprojectilegravity()); }
  Fixed ProjectileMaxFlightTime() const override { return ToFixed(Stored().sprojectiledata().smaxflighttime()); }

  void Describe(DescriptionWriter* writer) const override;
};

}  // namespace game
