// Whether others attack an entity, from its own side.
#pragma once

#include "schemas/navigation.pb.h"
#include "simulation/combat/capabilities.h"
#include "simulation/entities/component.h"
#include "simulation/math/stored_fixed.h"

namespace game {

/// Draws the attacks of all who stand within its range.
class TauntComponent final : public ComponentOf<TauntComponent, core::TauntComponent>,
                             public IAreaEffect,
                             public IViewComponent {
 public:
  Fixed Range() const { return ToFixed(Stored().srange()); }
  Fixed GetRadius(int32_t) const override { return Range(); }
};

/// Keeps its entity out of every search for targets.
class NonTargetableComponent final : public ComponentOf<NonTargetableComponent, core::NonTargetableComponent> {};

}  // namespace game
