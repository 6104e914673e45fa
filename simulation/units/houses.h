#pragma once

#include "schemas/units.pb.h"
#include "simulation/math/rng.h"

namespace game {

/// The house whose units can't share an army with units of this house.
core::House GetOpposingHouse(core::House house);

/// A random one of the two houses allied with this one. NoHouse returns NoHouse and consumes no random number.
core::House GetRandomFriendlyHouse(core::House house, RNG& random);

}  // namespace game
