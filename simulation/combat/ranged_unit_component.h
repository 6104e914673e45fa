#pragma once

#include <algorithm>

#include "schemas/weapons.pb.h"
#include "simulation/combat/animated_attack.h"
#include "simulation/combat/attacker.h"
#include "simulation/entities/component_description.h"
#include "simulation/match/capabilities.h"
#include "simulation/math/stored_fixed.h"
#include "simulation/units/unit_markers.h"

namespace game {

/// Fires a burst of projectiles at the animation's hit trigger.
class RangedUnitComponent final : public AttackerOf<RangedUnitComponent, core::RangedUnitComponent>,
                                  public AnimatedAttacker,
                                  public IComponentDescription,
                                  public IProjectileSpawner,
                                  public ISpawner,
                                  public IUnit {
 public:
  struct ComponentStats {
    enum : int32_t { Dps = 1, Piercing = 2, AttackType = 4 };
  };

  Entity* Owner() const override { return Component::Owner(); }

  Fixed Range() const override { return ToFixed(Stored().sattackrange()); }
  Attack CreateAttack(Entity* target) override;
  void Dispose() override { StopAttacking(); }
  void Check(DataCheck* check) const override;

  /// At least one shot.
  int32_t BurstSize() const { return std::max(1, Stored().burstsize()); }
  Fixed BurstInterval() const { return ToFixed(Stored().sburstinterval()); }
  // The full width of the spread, in radians.
  Fixed BurstSpreadAngleX() const { return ToFixed(Stored().sburstspreadanglex()) * Fixed::Deg2Rad; }
  Fixed BurstSpreadAngleY() const { return ToFixed(Stored().sburstspreadangley()) * Fixed::Deg2Rad; }

  // The launch offsets for level and for steep shots, relative to the unit when it faces the target.
  Fixed3 ProjectileSpawnOffset() const { return ToFixed(Stored().sprojectileoffset()); }
  Fixed3 ProjectileSpawnOffsetHigh() const { return ToFixed(Stored().sprojectileoffsethigh()); }
  Fixed ProjectileSpeed() const override {
    return Fixed::Max(ToFixed(Stored().sprojectilespeed()), Fixed::SmallNumber);
  }
  Fixed ProjectileGravity() const override { return ToFixed(Stored().sprojectilegravity()); }
  Fixed ProjectileMaxFlightTime() const override { return ToFixed(Stored().sprojectiledata().smaxflighttime()); }

  Fixed3 GetLaunchPoint(const Entity* target) const override;
  LaunchInfo GetLaunchVelocity(const Fixed3& launchPoint, const Entity* target) const override;

  void Describe(DescriptionWriter* writer) const override;

 private:
  Fixed GetVerticalBlend(const Entity* target) const;
  Fixed3 GetLaunchPoint(const Entity* target, Fixed verticalBlend) const;
  /// A shot's deviation from the aim direction, in radians. May consume random numbers.
  Fixed2 GetSpread(Fixed placeInBurst);

  void OnHit() override;
  void FireProjectile(const Fixed2& spread);
};

}  // namespace game
