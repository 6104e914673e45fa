#pragma once

#include "schemas/navigation.pb.h"
#include "simulation/entities/component.h"

namespace game {

/// Lets something attack that neither walks nor aims.
class TriggerBrainComponent final : public ComponentOf<TriggerBrainComponent, core::TriggerBrainComponent>,
                                    public IObservable,
                                    public IViewComponent {};

}  // namespace game
