#pragma once

#include <algorithm>

#include "schemas/weapons.pb.h"
#include "simulation/combat/attacker.h"
#include "simulation/entities/component_description.h"
#include "simulation/math/stored_fixed.h"
#include "simulation/units/unit_markers.h"

namespace game {

/// Turns a head towards targets of its own choice and shoots at them. Angles are in radians.
class TurretComponent final : public AttackerOf<TurretComponent, core::TurretComponent>,
                              public IAttackComponent,
                              public IComponentDescription,
                              public IObservable,
                              public IProjectileSpawner,
                              public IUnit,
                              public IViewComponent {
 public:
  /// The two are asked for together.
  struct ComponentStats {
    enum : int32_t { DamagePerShot = 1, Piercing = 1 };
  };

  Fixed Range() const override { return MaxRange(); }
  Fixed MinRange() const { return ToFixed(Stored().sminrange()); }
  Fixed MaxRange() const { return Fixed::Max(ToFixed(Stored().smaxrange()), Fixed::SmallNumber); }

  Fixed YawRotationSpeed() const;
  Fixed PitchRotationSpeed() const;
  Fixed InactivePitch() const { return ToFixed(Stored().sinactivepitch()) * Fixed::Deg2Rad; }
  Fixed3 Pivot() const { return ToFixed(Stored().srotationpivot()); }

  /// Not quite zero if it is missing, but a stored zero stays zero.
  Fixed Cooldown() const { return Stored().has_scooldown() ? ToFixed(Stored().scooldown()) : Fixed::SmallNumber; }

  Fixed DamagePerShot() const { return DamagePerSecond() * Cooldown(); }

  /// At least one projectile.
  int32_t BurstSize() const { return std::max(1, Stored().burstsize()); }
  /// From one edge to the other.
  Fixed BurstSpreadAngle() const { return ToFixed(Stored().sburstspreadanglex()) * Fixed::Deg2Rad; }

  Fixed3 ProjectileSpawnOffset() const { return ToFixed(Stored().sprojectileoffset()); }
  Fixed ProjectileSpeed() const override {
    return Fixed::Max(ToFixed(Stored().sprojectilespeed()), Fixed::SmallNumber);
  }
  Fixed ProjectileGravity() const override { return ToFixed(Stored().sprojectilegravity()); }
  Fixed ProjectileMaxFlightTime() const override { return ToFixed(Stored().sprojectiledata().smaxflighttime()); }

  void Describe(DescriptionWriter* writer) const override;
};

}  // namespace game
