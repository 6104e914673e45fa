#pragma once

#include "schemas/combat.pb.h"
#include "simulation/entities/component.h"
#include "simulation/match/recordable.h"
#include "simulation/math/fixed_vectors.h"

namespace game {

struct ProjectileHitData {
  Fixed3 Position;
  Fixed3 SurfaceNormal;
  Fixed3 ImpactNormal;  // the projectile's direction
};

/// Collects the projectile hits on its entity, for the view.
///
/// Cloning moves the hits to the clone. The view takes a clone at every change, so it gets each hit exactly once.
class ProjectileAbsorberComponent final
    : public ComponentOf<ProjectileAbsorberComponent, core::ProjectileAbsorberComponent>,
      public IObservable,
      public IRecordable,  // only for the clock
      public IViewComponent {
 public:
  /// The oldest first.
  const std::vector<ProjectileHitData>& Hits() const { return hits_; }
  /// Not reset by cloning.
  Fixed LastHitTimestamp() const { return lastHitTimestamp_; }

  void ProjectileHit(const ProjectileHitData& hit);

  void Update() override {}

 private:
  void CopyRuntime(const ProjectileAbsorberComponent& from) override;

  mutable std::vector<ProjectileHitData> hits_;
  Fixed lastHitTimestamp_;
};

}  // namespace game
