/*
 * Runs a gun that aims and fires on its own. The first Update takes the starting angles and builds
 * the brain; each Update then runs the brain and copies its cooldown and attack state into plain
 * fields that CopyRuntime can pass on. AimAt turns yaw_ and pitch_ towards the launch direction
 * for a target. CreateAttack fixes the muzzle and velocity and returns a delayed call to Fire,
 * which spawns the burst.
 */
#include "simulation/combat/turret_component.h"

#include "simulation/combat/projectile_component.h"
#include "simulation/combat/trajectory_utils.h"
#include "simulation/entities/description_writer.h"
#include "simulation/match/recorder.h"
#include "simulation/math/rng.h"
#include "simulation/navigation/target_finder_components.h"

namespace game {

Fixed TurretComponent::YawRotationSpeed() const {
  // The stored speed is in degrees, so 180 becomes pi radians per unit of time. The lower bound
  // keeps the speed positive, so the head still creeps towards its target when the data holds
  // zero.
  return Fixed::Max(ToFixed(Stored().syawrotationspeed()) * Fixed::Deg2Rad, Fixed::SmallNumber);
}

Fixed TurretComponent::PitchRotationSpeed() const {
  return Fixed::Max(ToFixed(Stored().spitchrotationspeed()) * Fixed::Deg2Rad, Fixed::SmallNumber);
}

std::vector<const BaseNode*> TurretComponent::AllNodes() const {
  // There is no brain before the first Update, and CopyRuntime does not pass one on, so the list
  // can be empty.
  return brain_ ? brain_->AllNodes() : std::vector<const BaseNode*>();
}

void TurretComponent::Check(DataCheck* check) const {
  RequireTargetFinder(check);
  RequireProjectile(check, Stored().sprojectile(), Stored().sprojectiledata());
  AdviseFlightTime(check, Stored().sprojectiledata());
}

void TurretComponent::Update() {
  if (!isInitialized_) {
    // The yaw starts at the owner's own rotation, which is read on the first update. CopyRuntime
    // copies the flag along with the angles, so a copy does not fall back to these values.
    yaw_ = GetRotation(Owner()).Y;
    pitch_ = InactivePitch();
    isInitialized_ = true;
    Changed.Raise(this);
  }
  if (!brain_) brain_ = std::make_unique<TurretBrain>(Owner(), Recorder(), InactivePitch());
  brain_->Update();
  brain_->Execute();
  // Read after Execute, so both fields show the state at the end of this frame's work.
  remainingCooldown_ = brain_->AttackCooldown();
  isAttacking_ = brain_->IsAttacking();
  Recorder()->Record(Recorder()->FrameEndTime(), [this] { Changed.Raise(this); });
}

bool TurretComponent::AimAt(const Entity* target, Fixed deltaTime) {
  // Aims along the launch velocity, not along the line to the target, so the barrel follows the
  // arc that the projectile will take.
  const Fixed3 direction = GetLaunchVelocity(GetLaunchPoint(target), target).Velocity.Normalized();
  const Fixed targetYaw = Fixed2::SignedAngle(Fixed2::Up, direction.XZ().Normalized());
  // The direction has length one, so the dot product is the sine of the downward angle: a Y of
  // -0.5 gives 30 degrees down.
  const Fixed targetPitch = Fixed::Asin(Fixed3::Dot(Fixed3::Down, direction));
  return RotateTowards(targetYaw, targetPitch, deltaTime);
}

bool TurretComponent::RotateTowards(Fixed targetYaw, Fixed targetPitch, Fixed deltaTime) {
  // The && holds the pitch back until the yaw has arrived. With a yaw speed of 1, a deltaTime of
  // 0.1 and 0.25 radians to go, two calls move only the yaw, and the third finishes it and starts
  // the pitch.
  return Fixed::MoveTowardsAngle(&yaw_, targetYaw, YawRotationSpeed() * deltaTime) &&
         Fixed::MoveTowardsAngle(&pitch_, targetPitch, PitchRotationSpeed() * deltaTime);
}

Fixed3 TurretComponent::GetLaunchPoint(const Entity*) const { return TransformPoint(Owner(), Pivot()); }

LaunchInfo TurretComponent::GetLaunchVelocity(const Fixed3& launchPoint, const Entity* target) const {
  return TrajectoryUtils::GetLaunchVelocity(launchPoint, ProjectileSpeed(), ProjectileGravity(), target, MinRange(),
                                            MaxRange());
}

Attack TurretComponent::CreateAttack(Entity* target) {
  const Fixed3 muzzle = GetLaunchPoint(target) + AimMatrix().MultiplyVector(ProjectileSpawnOffset());
  // Solved again from the muzzle, because the shot starts there and not at the pivot that AimAt
  // uses.
  const Fixed3 velocity = GetLaunchVelocity(muzzle, target).Velocity;
  return {Cooldown(), [this, target, muzzle, velocity] { Fire(target, muzzle, velocity); }};
}

void TurretComponent::Fire(Entity* target, const Fixed3& position, const Fixed3& velocity) {
  if (Stored().sprojectile().empty()) {
    throw std::runtime_error("[TurretComponent] No projectile specified for Turret (" + Owner()->UID() + ")");
  }
  for (int32_t shot = 0; shot < BurstSize(); ++shot) {
    // Each projectile has its own place in the fan. Turning the velocity about the Y axis spreads
    // the burst sideways and leaves its vertical speed as it was.
    const Fixed place = TrajectoryUtils::GetPlaceInBurst(shot, BurstSize());
    const Fixed angle = TrajectoryUtils::GetSpread(BurstSpreadAngle(), place);
    Spawner()->Spawn(Stored().sprojectile(), [&](Entity* entity) {
      ProjectileComponent* projectile =
          SetUpProjectile(entity, position, FixedMatrix4x3::CreateYRotation(angle) * velocity, std::nullopt,
                          Stored().sprojectiledata(), Owner());
      projectile->Gravity = ProjectileGravity();
      // The burst shares the damage of one shot: 20 per second with a cooldown of 3 makes 60, so
      // each of 4 projectiles carries 15.
      projectile->DamagePower = DamagePerShot() / BurstSize();
      projectile->ArmorPiercing = ArmorPiercing();
      // Drawn inside the loop, so each projectile of a burst can be critical independently of the
      // others.
      const Fixed luck = Random()->Value();
      projectile->CriticalHit = luck <= GetModifiedCritChance(Owner(), target, CriticalHitChance());
      projectile->Impact.Add<&TurretComponent::ReportImpact<ProjectileComponent>>(this);
    });
  }
}

void TurretComponent::CopyRuntime(const TurretComponent& from) {
  yaw_ = from.yaw_;
  pitch_ = from.pitch_;
  isInitialized_ = from.isInitialized_;
  remainingCooldown_ = from.remainingCooldown_;
  isAttacking_ = from.isAttacking_;
}

void TurretComponent::Describe(DescriptionWriter* writer) const {
  // Works from the stored damage for a given level, because the description compares the unit's
  // level with the next one.
  const auto damagePerShot = [this](int32_t level) {
    return LevelComponent::GetValueForLevel(Stored().sdamagepersecond(), level) * Cooldown();
  };
  writer->AddNumber(ComponentStats::DamagePerShot, "Components/stat_damagepershot", damagePerShot(writer->UnitLevel()),
                    damagePerShot(writer->UnitLevel() + 1), "0.#");
  writer->AddNumber(ComponentStats::Piercing, "unitinspector_stat_piercing", Stored().sarmorpiercing(), "0.#%");
}

}  // namespace game
