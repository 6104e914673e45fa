#pragma once

#include "schemas/weapons.pb.h"
#include "simulation/combat/capabilities.h"
#include "simulation/entities/component.h"
#include "simulation/entities/component_description.h"

namespace game {

/// The area around its entity in which the area effects of that entity find their targets.
class AreaTargetterComponent final : public ComponentOf<AreaTargetterComponent, core::AreaTargetterComponent>,
                                     public IAreaEffect,
                                     public IComponentDescription,
                                     public IObservable,
                                     public IViewComponent {
 public:
  struct ComponentStats {
    enum : int32_t { Radius = 1, TargetArea = 2 };
  };

  /// Grows with the entity's scale.
  Fixed GetRadius(int32_t level) const override;

  void Describe(DescriptionWriter* writer) const override;
};

}  // namespace game
