#pragma once

#include "client/flow/data_channel.h"
#include "client/toolkit/object_display.h"

namespace game {

class Entity;

/// The blueprint of the unit that the layer "unit" shows:
///
///     SendEvent("Inspect", {{UNIT_DATA, unit}});    // the flow: Inspect: {push: unit}
inline constexpr DataKey<Shared<Entity>> UNIT_DATA{"UNIT"};

}  // namespace game
