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

/// Keeps the projectile hits that its entity takes, for the view.
///
/// A clone takes the hits over and leaves none behind. The view makes one at every change, so it gets each hit once.
class ProjectileAbsorberComponent final
    : public ComponentOf<ProjectileAbsorberComponent, core::ProjectileAbsorberComponent>,
      public IObservable,
      public IRecordable,  // only for the clock
      public IViewComponent {
 public:
  /// The oldest first.
  const std::vector<ProjectileHitData>& Hits() const { return hits_; }
  /// Stays when the hits are taken over.
  Fixed LastHitTimestamp() const { return lastHitTimestamp_; }

  void ProjectileHit(const ProjectileHitData& hit);

  void Update() override {}

 private:
  void CopyRuntime(const ProjectileAbsorberComponent& from) override;

  mutable std::vector<ProjectileHitData> hits_;
  Fixed lastHitTimestamp_;
};

}  // namespace game
