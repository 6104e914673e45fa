#pragma once

#include "schemas/weapons.pb.h"
#include "simulation/combat/capabilities.h"
#include "simulation/entities/component.h"
#include "simulation/entities/component_description.h"
#include "simulation/math/stored_fixed.h"
#include "simulation/units/unit_markers.h"

namespace game {

/// Gives its target copies of all components of a blueprint instead of hurting it.
class AddComponentsAttackComponent final
    : public ComponentOf<AddComponentsAttackComponent, core::AddComponentsAttackComponent>,
      public IAttackComponent,
      public IComponentDescription,
      public IUnit {
 public:
  struct ComponentStats {
    enum : int32_t { ComponentValue = 1 };
  };

  Fixed Range() const override { return ToFixed(Stored().srange()); }

  void Describe(DescriptionWriter* writer) const override;
};

}  // namespace game
