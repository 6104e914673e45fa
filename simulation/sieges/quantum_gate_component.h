#pragma once

#include "schemas/sieges.pb.h"
#include "simulation/entities/component.h"

namespace game {

/// Marks a gate that attackers have to destroy. Reinforcements spawn from it.
class QuantumGateComponent final : public ComponentOf<QuantumGateComponent, core::QuantumGateComponent>,
                                   public IViewComponent {};

}  // namespace game
