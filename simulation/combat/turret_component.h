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

/// Turns a head towards targets of its own choice and shoots at them. Angles are in radians.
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
  /// The two are asked for together.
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

  /// Of the head: 0 looks along Z, and more turns it towards X. Each turn adds to it, also beyond a whole circle.
  Fixed Yaw() const { return yaw_; }
  /// More points the barrel down.
  Fixed Pitch() const { return pitch_; }
  FixedMatrix4x3 AimMatrix() const {
    return FixedMatrix4x3::CreateXRotation(pitch_) * FixedMatrix4x3::CreateYRotation(yaw_);
  }

  bool IsAttacking() const override { return isAttacking_; }
  /// Until the next shot.
  Fixed RemainingCooldown() const { return remainingCooldown_; }
  std::vector<const BaseNode*> AllNodes() const override;

  void Check(DataCheck* check) const override;
  void Update() override;

  bool AimAt(const Entity* target, Fixed deltaTime) override;
  /// Turns the head about one axis after the other. True if it arrived.
  bool RotateTowards(Fixed targetYaw, Fixed targetPitch, Fixed deltaTime);

  /// The shot leaves as the turret aims now, whenever it begins.
  Attack CreateAttack(Entity* target) override;
  void Interrupt() override {}

  /// The pivot, whatever the target.
  Fixed3 GetLaunchPoint(const Entity* target) const override;
  LaunchInfo GetLaunchVelocity(const Fixed3& launchPoint, const Entity* target) const override;

  void Describe(DescriptionWriter* writer) const override;

 private:
  void Fire(Entity* target, const Fixed3& position, const Fixed3& velocity);
  void CopyRuntime(const TurretComponent& from) override;

  std::unique_ptr<TurretBrain> brain_;
  Fixed yaw_, pitch_;
  bool isInitialized_ = false;

  // What the brain said last, for the view's clones, which have none.
  Fixed remainingCooldown_;
  bool isAttacking_ = false;
};

}  // namespace game
