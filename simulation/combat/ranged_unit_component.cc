#include "simulation/combat/ranged_unit_component.h"

#include "simulation/combat/projectile_component.h"
#include "simulation/combat/trajectory_utils.h"
#include "simulation/entities/description_writer.h"
#include "simulation/match/recorder.h"
#include "simulation/math/rng.h"
#include "simulation/physics/transform_component.h"

namespace game {

Attack RangedUnitComponent::CreateAttack(Entity* target) {
  AnimatedAttack attack = ChooseAttack(Owner(), target, Stored().regularattackanimations(),
                                       Stored().criticalattackanimations(), CriticalHitChance());
  attack.VerticalBlend = GetVerticalBlend(target);
  return Prepare(attack);
}

Fixed RangedUnitComponent::GetVerticalBlend(const Entity* target) const {
  if (!target) throw std::invalid_argument("[RangedUnitComponent] Unable to get verticalBlend: Target is null!");
  const Fixed3 launchPoint = GetPosition(Owner()) + Fixed3::Up * ProjectileSpawnOffset().Y;
  return AnimatedAttacker::GetVerticalBlend(GetLaunchVelocity(launchPoint, target).Velocity);
}

Fixed3 RangedUnitComponent::GetLaunchPoint(const Entity* target) const {
  if (!target) throw std::invalid_argument("[RangedUnitComponent] Unable to get launchPoint: Target is null!");
  return GetLaunchPoint(target, GetVerticalBlend(target));
}

Fixed3 RangedUnitComponent::GetLaunchPoint(const Entity* target, Fixed verticalBlend) const {
  const Fixed3 origin = GetPosition(Owner());
  const Fixed2 heading = (GetPosition(target).XZ() - origin.XZ()).Normalized();
  const Fixed3 offset = Fixed3::Lerp(ProjectileSpawnOffset(), ProjectileSpawnOffsetHigh(), verticalBlend);
  return origin + FixedMatrix4x3::CreateRotation(heading.X0Y()).MultiplyVector(offset);
}

LaunchInfo RangedUnitComponent::GetLaunchVelocity(const Fixed3& launchPoint, const Entity* target) const {
  return TrajectoryUtils::GetLaunchVelocity(launchPoint, ProjectileSpeed(), ProjectileGravity(), target, 0,
                                            Fixed::MaxValue);
}

void RangedUnitComponent::OnHit() {
  for (int32_t shot = 0; shot < BurstSize(); ++shot) {
    const Fixed2 spread = GetSpread(TrajectoryUtils::GetPlaceInBurst(shot, BurstSize()));
    Recorder()->Record(Recorder()->CurrentTime() + BurstInterval() * shot, [this, spread] {
      // If the unit has begun another attack meanwhile, the rest of the burst goes to the new target.
      // There is nothing to aim at if the target disposed itself, such as a mine that went off.
      const Entity* target = CurrentAttack().Target;
      if (target && target->HasComponent<TransformComponent>()) FireProjectile(spread);
    });
  }
}

Fixed2 RangedUnitComponent::GetSpread(Fixed placeInBurst) {
  switch (Stored().burstspreadtype()) {
    case core::RangedUnitComponent::Random: {
      const Fixed placeX = Random()->Value();
      const Fixed placeY = Random()->Value();
      return {TrajectoryUtils::GetSpread(BurstSpreadAngleX(), placeX),
              TrajectoryUtils::GetSpread(BurstSpreadAngleY(), placeY)};
    }
    case core::RangedUnitComponent::Spiral: {
      const Fixed turn = ((BurstSize() + 1) * Random()->Value()) / Fixed::Max(Fixed::SmallNumber, placeInBurst);
      const Fixed2 way = Fixed2::Up.Rotate(turn) * placeInBurst;
      return {(way.X * BurstSpreadAngleX()) * Fixed::Half, (way.Y * BurstSpreadAngleY()) * Fixed::Half};
    }
    default:
      return {TrajectoryUtils::GetSpread(BurstSpreadAngleX(), placeInBurst),
              TrajectoryUtils::GetSpread(BurstSpreadAngleY(), placeInBurst)};
  }
}

void RangedUnitComponent::FireProjectile(const Fixed2& spread) {
  if (Stored().sprojectile().empty()) {
    throw std::runtime_error("[RangedUnitComponent] No projectile specified for ranged-unit (" + Owner()->UID() + ")");
  }
  Spawner()->Spawn(Stored().sprojectile(), [&](Entity* entity) {
    const Entity* target = CurrentAttack().Target;
    const Fixed3 launchPoint = GetLaunchPoint(target, CurrentAttack().VerticalBlend);
    Fixed3 velocity = GetLaunchVelocity(launchPoint, target).Velocity;
    if (spread.SqrMagnitude() > Fixed::SmallNumber) {
      velocity = (FixedMatrix4x3::CreateYRotation(spread.X) *
                  FixedMatrix4x3::CreateRotationFromAngleAxis(GetRight(Owner()), spread.Y)) *
                 velocity;
    }
    ProjectileComponent* projectile =
        SetUpProjectile(entity, launchPoint, velocity, GetRuntimeLevel(Owner()), Stored().sprojectiledata(), Owner());
    projectile->Gravity = ProjectileGravity();
    projectile->DamagePower = (CurrentAttack().Duration * DamagePerSecond()) / BurstSize();
    projectile->ArmorPiercing = ArmorPiercing();
    projectile->CriticalHit = CurrentAttack().IsCritical;
    projectile->Impact.Add<&RangedUnitComponent::ReportImpact<ProjectileComponent>>(this);
  });
}

void RangedUnitComponent::Check(DataCheck* check) const {
  CheckAnimations(check, Stored().regularattackanimations(), Stored().criticalattackanimations());
  RequireProjectile(check, Stored().sprojectile(), Stored().sprojectiledata());
  AdviseFlightTime(check, Stored().sprojectiledata());
}

void RangedUnitComponent::Describe(DescriptionWriter* writer) const {
  writer->AddNumber(ComponentStats::Dps, "unitinspector_stat_dps", Stored().sdamagepersecond(), "0.#");
  writer->AddNumber(ComponentStats::Piercing, "unitinspector_stat_piercing", Stored().sarmorpiercing(), "0.#%");
  writer->AddText(ComponentStats::AttackType, "unitinspector_stat_attacktype", "unitinspector_stat_attacktype_ranged");
}

}  // namespace game
