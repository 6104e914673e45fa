#pragma once

#include "schemas/navigation.pb.h"
#include "simulation/entities/component.h"
#include "simulation/entities/component_description.h"
#include "simulation/math/stored_fixed.h"

namespace game {

/// Walks a unit across the battlefield.
class NavigationAgentComponent final : public ComponentOf<NavigationAgentComponent, core::NavigationAgentComponent>,
                                       public IComponentDescription {
 public:
  struct ComponentStats {
    enum : int32_t { Speed = 1 };
  };

  Fixed Speed() const { return ToFixed(Stored().sspeed()); }

  void Describe(DescriptionWriter* writer) const override;
};

}  // namespace game
