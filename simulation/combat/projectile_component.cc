#include "simulation/combat/projectile_component.h"

#include "simulation/combat/damage_component.h"
#include "simulation/combat/projectile_absorber_component.h"
#include "simulation/entities/data_check.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/faction.h"
#include "simulation/match/faction_member_component.h"
#include "simulation/match/recorder.h"
#include "simulation/physics/transform_component.h"

namespace game {

void ProjectileComponent::Update() {
  if (!transform_) Launch();
  // Apply half of the frame's gravity before moving and half after, so that each frame ends on the exact parabola.
  const Fixed remaining = Recorder()->FrameEndTime() - Recorder()->CurrentTime();
  const Fixed3 halfDrop = ((Fixed3::Up * Gravity) * remaining) * Fixed::Half;
  Velocity -= halfDrop;
  Fly();
  Velocity -= halfDrop;
}

void ProjectileComponent::Launch() {
  launchTime_ = Recorder()->CurrentTime();
  if (!Instigator) Instigator = Owner();
  transform_ = RequireComponent<TransformComponent>(Owner());
  factionMember_ = RequireComponent<FactionMemberComponent>(Instigator);
}

void ProjectileComponent::Fly() {
  const PhysicsSystem::Colliders colliders = GetPotentialTargets();
  const Fixed end = Recorder()->FrameEndTime();
  Fixed time = Recorder()->CurrentTime();
  Fixed3 position = transform_->Position();

  for (Step& step : steps_) {
    if (time >= end) break;
    const Fixed timeLeft = end - time;
    // The second test catches a speed so high that its square overflows.
    if (Fixed3::ProjectOnPlane(Velocity, Fixed3::Up).SqrMagnitude() <= 1 || Velocity.SqrMagnitude() <= 0) {
      Recorder()->Record(time, [this] { SelfDestruct(); });
      break;
    }
    const Fixed speed = Velocity.Magnitude();
    const Fixed3 direction = Velocity / speed;
    const Fixed length = speed * timeLeft;

    PhysicsSystem::Hit hit =
        PhysicsSystem()->Raycast(colliders, Ray3D(position, direction), length, [this](const ICollider3D* collider) {
          return collider->Owner() != Instigator && collider != lastHitCollider_;
        });
    lastHitCollider_ = hit.collider;
    if (hit) {
      position += direction * hit.time;
      time += timeLeft * (hit.time / length);
      Bounce(&hit.surfaceNormal);
      ++numHits_;
    } else {
      position += direction * length;
      time += timeLeft;
    }

    step.Position = position;
    step.Direction = Stored().keepupright() ? Fixed3::Forward : direction;
    Recorder()->Record(time, [this, &step] { Move(step); });
    if (hit) {
      step.SurfaceNormal = hit.surfaceNormal;
      step.Target = hit.collider->Owner();
      step.DamageMultiplier = CalculateDamageMultiplayer();
      Recorder()->Record(time, [this, &step] { Hit(step); });
    }
    if (time - launchTime_ > MaxFlightTime()) {
      Recorder()->Record(time, [this] { SelfDestruct(); });
      break;
    }
  }
}

PhysicsSystem::Colliders ProjectileComponent::GetPotentialTargets() const {
  const Faction* faction = factionMember_->Faction();
  if (!faction || IsFrenzied(Instigator)) return PhysicsSystem()->GetColliders(ColliderGroups::ID::All);
  return {faction->OpposingColliders(), PhysicsSystem()->GetColliders(ColliderGroups::ID::Environment)};
}

void ProjectileComponent::Bounce(Fixed3* surfaceNormal) {
  if (Stored().twodimensionalbounce()) {
    const Fixed2 horizontal = surfaceNormal->XZ();
    *surfaceNormal = horizontal == Fixed2::Zero ? Fixed3::Forward : horizontal.Normalized().X0Y();
  }
  Velocity = Fixed3::Reflect(Velocity, *surfaceNormal) * VelocityMultiplierOnHit();
}

Fixed ProjectileComponent::CalculateDamageMultiplayer() const {
  Fixed multiplier = 1;
  for (int32_t hit = 1; hit < numHits_; ++hit) multiplier *= DamageMultiplierOnHit();
  return multiplier;
}

void ProjectileComponent::Move(const Step& step) {
  transform_->Set(step.Position, FixedMatrix4x3::CreateRotation(step.Direction).EulerAngles());
}

void ProjectileComponent::Hit(const Step& step) {
  ProjectileHit(step.Target, {step.Position, step.SurfaceNormal, step.Direction});
  SpawnExplosion(step);
}

void ProjectileComponent::SpawnExplosion(const Step& step) {
  if (Stored().sexplosion().empty()) {
    throw std::runtime_error("[ProjectileComponent] No explosion specified for Projectile (" + Owner()->UID() + ")");
  }
  Spawner()->Spawn(Stored().sexplosion(), [&](Entity* explosion) {
    SetPosition(explosion, step.Position);
    SetForward(explosion, step.Direction);
    InheritFaction(explosion, Instigator);
    SetRuntimeLevel(explosion, GetRuntimeLevel(Owner()));
    DamageComponent* damage = SetUpExplosion(explosion, Stored().sexplosiondata(), Instigator);
    damage->Power = DamagePower * step.DamageMultiplier;
    damage->ArmorPiercing = ArmorPiercing;
    damage->CriticalHit = CriticalHit;
    damage->Impact.Add<&ProjectileComponent::OnExplosionImpact>(this);
  });
}

void ProjectileComponent::SelfDestruct() {
  Impact.Raise(this, {Recorder()->CurrentTime(), GetPosition(Owner()), {}});
  Owner()->Dispose();
}

void ProjectileComponent::CopyRuntime(const ProjectileComponent& from) {
  Instigator = from.Instigator;
  Velocity = from.Velocity;
  Gravity = from.Gravity;
  launchTime_ = from.launchTime_;
}

void ProjectileComponent::Check(DataCheck* check) const {
  if (!Stored().sexplosion().empty()) check->RequireKnownBlueprint("sExplosion", Stored().sexplosion());
}

void AdviseFlightTime(DataCheck* check, const core::ProjectileComponent& settings) {
  check->Advise(ToFixed(settings.smaxflighttime()) > 0, "sProjectileData.sMaxFlightTime",
                "is missing, so the shooter believes that it can hit through walls");
}

void RequireProjectile(DataCheck* check, const std::string& projectile, const core::ProjectileComponent& settings) {
  const Entity* blueprint = check->RequireKnownBlueprint("sProjectile", projectile);
  if (!blueprint) return;
  const auto* own = blueprint->TryGetComponent<ProjectileComponent>();
  const bool usesOwn = settings.sexplosion().empty() && own && !own->Stored().sexplosion().empty();
  if (!usesOwn) check->RequireKnownBlueprint("sProjectileData.sExplosion", settings.sexplosion());
}

ProjectileComponent* SetUpProjectile(Entity* entity, const Fixed3& position, const Fixed3& velocity,
                                     std::optional<int32_t> level, const core::ProjectileComponent& settings,
                                     Entity* instigator) {
  SetPosition(entity, position);
  SetForward(entity, velocity.Normalized());
  if (level) SetRuntimeLevel(entity, *level);
  auto* projectile = RequireComponent<ProjectileComponent>(entity);
  projectile->MergeFrom(settings);
  projectile->Instigator = instigator;
  projectile->Velocity = velocity;
  return projectile;
}

}  // namespace game
