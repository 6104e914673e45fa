#pragma once

#include <algorithm>
#include <memory>

#include "schemas/weapons.pb.h"
#include "simulation/combat/attacker.h"
#include "simulation/entities/component_description.h"
#include "simulation/match/capabilities.h"
#include "simulation/math/stored_fixed.h"
#include "simulation/navigation/brains.h"
#include "simulation/units/unit_markers.h"

namespace game {

/// A turret that picks its own targets, turns its head towards them and fires. Angles are in radians.
class TurretComponent final : public AttackerOf<TurretComponent, core::TurretComponent>,
                              public IAimable,
                              public IAttackComponent,
                              public ICombatBrainComponent,
                              public IComponentDescription,
                              public IObservable,
                              public IProjectileSpawner,
                              public IRandomizer,
                              public IRecordable,
                              public ISpawner,
                              public IUnit,
                              public IViewComponent {
 public:
  /// The two stats share one bit.
  struct ComponentStats {
    enum : int32_t { DamagePerShot = 1, Piercing = 1 };
  };

  Entity* Owner() const override { return Component::Owner(); }

  Fixed Range() const override { return MaxRange(); }
  Fixed MinRange() const { return ToFixed(Stored().sminrange()); }
  Fixed MaxRange() const { return Fixed::Max(ToFixed(Stored().smaxrange()), Fixed::SmallNumber); }

  Fixed YawRotationSpeed() const;
  Fixed PitchRotationSpeed() const;
  Fixed InactivePitch() const { return ToFixed(Stored().sinactivepitch()) * Fixed::Deg2Rad; }
  Fixed3 Pivot() const { return ToFixed(Stored().srotationpivot()); }

  /// Defaults to SmallNumber if the field is missing. A stored zero stays zero.
  Fixed Cooldown() const { return Stored().has_scooldown() ? ToFixed(Stored().scooldown()) : Fixed::SmallNumber; }

  Fixed DamagePerShot() const { return DamagePerSecond() * Cooldown(); }

  /// At least one projectile.
  int32_t BurstSize() const { return std::max(1, Stored().burstsize()); }
  /// The full width of the spread.
  Fixed BurstSpreadAngle() const { return ToFixed(Stored().sburstspreadanglex()) * Fixed::Deg2Rad; }

  Fixed3 ProjectileSpawnOffset() const { return ToFixed(Stored().sprojectileoffset()); }
  Fixed ProjectileSpeed() const override {
    return Fixed::Max(ToFixed(Stored().sprojectilespeed()), Fixed::SmallNumber);
  }
  Fixed ProjectileGravity() const override { return ToFixed(Stored().sprojectilegravity()); }
  Fixed ProjectileMaxFlightTime() const override { return ToFixed(Stored().sprojectiledata().smaxflighttime()); }

  /// The head's yaw: 0 faces +Z, and positive values turn it towards +X. Not wrapped to one revolution.
  Fixed Yaw() const { return yaw_; }
  /// Positive values point the barrel down.
  Fixed Pitch() const { return pitch_; }
  FixedMatrix4x3 AimMatrix() const {
    return FixedMatrix4x3::CreateXRotation(pitch_) * FixedMatrix4x3::CreateYRotation(yaw_);
  }

  bool IsAttacking() const override { return isAttacking_; }
  /// The time until the next shot.
  Fixed RemainingCooldown() const { return remainingCooldown_; }
  std::vector<const BaseNode*> AllNodes() const override;

  void Check(DataCheck* check) const override;
  void Update() override;

  bool AimAt(const Entity* target, Fixed deltaTime) override;
  /// Rotates the yaw first, then the pitch. Returns true when both have reached their targets.
  bool RotateTowards(Fixed targetYaw, Fixed targetPitch, Fixed deltaTime);

  /// The muzzle position and the velocity are computed now, not when the attack is executed.
  Attack CreateAttack(Entity* target) override;
  void Interrupt() override {}

  /// Always the pivot; the target is ignored.
  Fixed3 GetLaunchPoint(const Entity* target) const override;
  LaunchInfo GetLaunchVelocity(const Fixed3& launchPoint, const Entity* target) const override;

  void Describe(DescriptionWriter* writer) const override;

 private:
  void Fire(Entity* target, const Fixed3& position, const Fixed3& velocity);
  void CopyRuntime(const TurretComponent& from) override;

  std::unique_ptr<TurretBrain> brain_;
  Fixed yaw_, pitch_;
  bool isInitialized_ = false;

  // Copied from the brain, because the view's clones have no brain.
  Fixed remainingCooldown_;
  bool isAttacking_ = false;
};

}  // namespace game
