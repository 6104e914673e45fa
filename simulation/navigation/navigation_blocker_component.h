#pragma once

#include "schemas/navigation.pb.h"
#include "simulation/entities/component.h"

namespace game {

/// Makes an entity an obstacle.
class NavigationBlockerComponent final
    : public ComponentOf<NavigationBlockerComponent, core::NavigationBlockerComponent> {
 public:
  /// Units that can jump get over it.
  bool Jumpable() const { return Stored().jumpable(); }
};

}  // namespace game
