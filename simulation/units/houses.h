#pragma once

#include "schemas/units.pb.h"
#include "simulation/math/rng.h"

namespace game {

/// The house whose units can't be in one army with those of this one.
core::House GetOpposingHouse(core::House house);

/// One of the two houses that go with this one. Without a house there is none, and nothing is drawn.
core::House GetRandomFriendlyHouse(core::House house, RNG& random);

}  // namespace game
