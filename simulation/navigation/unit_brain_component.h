#pragma once

#include "schemas/navigation.pb.h"
#include "simulation/entities/component.h"

namespace game {

/// Lets a unit find, follow and attack its targets.
class UnitBrainComponent final : public ComponentOf<UnitBrainComponent, core::UnitBrainComponent>,
                                 public IObservable,
                                 public IViewComponent {
 public:
  /// On the way to its target, the unit tests the line of fire on one step out of so many.
  int32_t CanHitCheckInterval() const { return Stored().canhitcheckinterval(); }
};

}  // namespace game
