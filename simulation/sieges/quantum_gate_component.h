#pragma once

#include "schemas/sieges.pb.h"
#include "simulation/entities/component.h"

namespace game {

/// Marks a gate that attackers have to destroy, and out of which reinforcements come.
class QuantumGateComponent final : public ComponentOf<QuantumGateComponent, core::QuantumGateComponent>,
                                   public IViewComponent {};

}  // namespace game
