#pragma once

#include "schemas/weapons.pb.h"
#include "simulation/combat/capabilities.h"
#include "simulation/entities/component.h"
#include "simulation/entities/component_description.h"
#include "simulation/match/capabilities.h"
#include "simulation/math/stored_fixed.h"
#include "simulation/physics/physics_system.h"

namespace game {

/// An explosion: damages the entities around it once, then disposes its own entity.
class DamageComponent final : public ComponentOf<DamageComponent, core::DamageComponent>,
                              public IAreaEffect,
                              public IComponentDescription,
                              public IDamageDealer,
                              public IPhysicsInteractor,
                              public IRecordable,
                              public IViewComponent {
 public:
  struct ComponentStats {
    enum : int32_t { DamageRadius = 1 };
  };

  // Set by the code that spawns the explosion.
  Entity* Instigator = nullptr;  // is never hit; defaults to the explosion's own entity
  Fixed Power;                   // at the centre, before modifiers
  Fixed ArmorPiercing;
  bool CriticalHit = false;

  Fixed Radius() const { return ToFixed(Stored().sdamageradius()); }
  Fixed GetRadius(int32_t) const override { return Radius(); }  // the same at each level
  Fixed Delay() const { return ToFixed(Stored().sdelay()); }
  Fixed CameraShakeIntensity() const { return ToFixed(Stored().scamerashakeintensity()); }

  void Update() override;

  void Describe(DescriptionWriter* writer) const override;

 private:
  void Explode();
  PhysicsSystem::Colliders GetPotentialTargets() const;
  /// The fraction of the power that is lost to distance.
  Fixed GetFalloff(const Fixed3& position, ICollider3D* collider) const;
  void CopyRuntime(const DamageComponent& from) override;

  bool isRecorded_ = false;
  bool isDamageDealt_ = false;
};

/// Sets up a newly spawned entity as an explosion. `settings` is merged over the blueprint's values.
DamageComponent* SetUpExplosion(Entity* explosion, const core::DamageComponent& settings, Entity* instigator);

}  // namespace game
