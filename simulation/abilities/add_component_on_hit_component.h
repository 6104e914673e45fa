#pragma once

#include "schemas/abilities.pb.h"
#include "simulation/abilities/hit_observer.h"
#include "simulation/entities/component.h"
#include "simulation/entities/component_description.h"
#include "simulation/match/recordable.h"
#include "simulation/units/unit_markers.h"

namespace game {

/// Adds a copy of a component to every entity that its own entity hits.
class AddComponentOnHitComponent final
    : public ComponentOf<AddComponentOnHitComponent, core::AddComponentOnHitComponent>,
      public HitObserver,
      public IAtomicBehaviour,
      public IComponentDescription,
      public IRecordable {
 public:
  void Check(DataCheck* check) const override;
  void Update() override { FollowHits(Owner()); }
  void Dispose() override { StopFollowingHits(); }
  void Describe(DescriptionWriter* writer) const override;

 private:
  void OnImpact(IDamageDealer* source, const ImpactData& data) override;
};

}  // namespace game
