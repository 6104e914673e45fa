#pragma once

#include "schemas/weapons.pb.h"
#include "simulation/combat/capabilities.h"
#include "simulation/entities/component.h"
#include "simulation/entities/component_description.h"
#include "simulation/math/stored_fixed.h"

namespace game {

/// An explosion: hits what is around its entity, once.
class DamageComponent final : public ComponentOf<DamageComponent, core::DamageComponent>,
                              public IAreaEffect,
                              public IComponentDescription,
                              public IDamageDealer,
                              public IViewComponent {
 public:
  struct ComponentStats {
    enum : int32_t { DamageRadius = 1 };
  };

  Fixed Radius() const { return ToFixed(Stored().sdamageradius()); }
  Fixed GetRadius(int32_t) const override { return Radius(); }  // the same at each level
  Fixed Delay() const { return ToFixed(Stored().sdelay()); }
  Fixed CameraShakeIntensity() const { return ToFixed(Stored().scamerashakeintensity()); }

  void Describe(DescriptionWriter* writer) const override;
};

}  // namespace game
