#pragma once

#include <array>
#include <optional>

#include "schemas/weapons.pb.h"
#include "simulation/combat/capabilities.h"
#include "simulation/entities/component.h"
#include "simulation/match/capabilities.h"
#include "simulation/match/recordable.h"
#include "simulation/math/stored_fixed.h"
#include "simulation/physics/physics_system.h"

namespace game {

class FactionMemberComponent;
class TransformComponent;

/// Moves its entity as a projectile. It spawns an explosion at each hit and bounces off, and is disposed when it is too
/// slow or its flight time is over.
class ProjectileComponent final : public ComponentOf<ProjectileComponent, core::ProjectileComponent>,
                                  public IPhysicsInteractor,
                                  public IRecordable,
                                  public ISpawner,
                                  public IViewComponent {
 public:
  static constexpr int MAX_IMPACT_ITERATIONS = 3;

  /// Raised for each of its explosions, and once more with no targets when the projectile ends.
  Event<ProjectileComponent*, const ImpactData&> Impact;

  // Set by the code that launches the projectile.
  Entity* Instigator = nullptr;  // is never hit; defaults to the projectile itself
  Fixed3 Velocity;
  Fixed Gravity;
  Fixed DamagePower;  // of the first explosion
  Fixed ArmorPiercing;
  bool CriticalHit = false;

  Fixed LaunchTime() const { return launchTime_; }
  Fixed MaxFlightTime() const { return ToFixed(Stored().smaxflighttime()); }

  // Applied at each bounce.
  Fixed3 VelocityMultiplierOnHit() const { return ToFixed(Stored().svelocitymultiplieronhit()); }
  Fixed DamageMultiplierOnHit() const { return ToFixed(Stored().sdamagemultiplieronhit()); }

  void Check(DataCheck* check) const override;
  void Update() override;

 private:
  struct Step {
    Fixed3 Position;
    Fixed3 Direction;
    // Set only if the step ends in a hit.
    Fixed3 SurfaceNormal;
    Entity* Target = nullptr;
    Fixed DamageMultiplier;
  };

  void Launch();
  void Fly();
  PhysicsSystem::Colliders GetPotentialTargets() const;
  void Bounce(Fixed3* surfaceNormal);
  Fixed CalculateDamageMultiplayer() const;

  void Move(const Step& step);
  void Hit(const Step& step);
  void SpawnExplosion(const Step& step);
  void OnExplosionImpact(IDamageDealer*, const ImpactData& data) { Impact.Raise(this, data); }
  void SelfDestruct();

  void CopyRuntime(const ProjectileComponent& from) override;

  Fixed launchTime_;
  TransformComponent* transform_ = nullptr;
  FactionMemberComponent* factionMember_ = nullptr;  // of the instigator
  ICollider3D* lastHitCollider_ = nullptr;
  int32_t numHits_ = 0;
  std::array<Step, MAX_IMPACT_ITERATIONS> steps_;  // this frame's steps, referenced by its actions
};

/// Reports a data error unless the projectile's blueprint and its explosion's blueprint exist.
void RequireProjectile(DataCheck* check, const std::string& projectile, const core::ProjectileComponent& settings);
/// For shooters that test their line of fire. That test uses the weapon's flight time, never the projectile's own.
void AdviseFlightTime(DataCheck* check, const core::ProjectileComponent& settings);

/// Sets up a newly spawned entity as a projectile. `settings` is merged over the blueprint's values.
ProjectileComponent* SetUpProjectile(Entity* projectile, const Fixed3& position, const Fixed3& velocity,
                                     std::optional<int32_t> level, const core::ProjectileComponent& settings,
                                     Entity* instigator);

}  // namespace game
