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

/// Shoots bursts of projectiles, each at the right moment of an animation.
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
  // From one edge to the other, in radians.
  Fixed BurstSpreadAngleX() const { return ToFixed(Stored().sburstspreadanglex()) * Fixed::Deg2Rad; }
  Fixed BurstSpreadAngleY() const { return ToFixed(Stored().sburstspreadangley()) * Fixed::Deg2Rad; }

  // Where shots leave the unit when it faces the target: level ones, and steep ones.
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
  /// By how much a shot misses the straight line, in radians. May draw random numbers.
  Fixed2 GetSpread(Fixed placeInBurst);

  void OnHit() override;
  void FireProjectile(const Fixed2& spread);
};

}  // namespace game
