// Components that change whether others choose their entity as a target.
#pragma once

#include "schemas/navigation.pb.h"
#include "simulation/combat/capabilities.h"
#include "simulation/entities/component.h"
#include "simulation/math/stored_fixed.h"

namespace game {

/// Makes its entity the top-priority target of units within its range.
class TauntComponent final : public ComponentOf<TauntComponent, core::TauntComponent>,
                             public IAreaEffect,
                             public IViewComponent {
 public:
  Fixed Range() const { return ToFixed(Stored().srange()); }
  Fixed GetRadius(int32_t) const override { return Range(); }
};

/// Excludes its entity from all target searches.
class NonTargetableComponent final : public ComponentOf<NonTargetableComponent, core::NonTargetableComponent> {};

}  // namespace game
