#pragma once

#include "simulation/match/capabilities.h"
#include "simulation/math/fixed_vectors.h"

namespace game {

/// Puts copies of the blueprint, a whole squad if it is one, around the point, turned as they stand to the middle of
/// the battlefield.
void SpawnGroup(SpawnMethod* spawner, const Entity* blueprint, const Fixed2& point, const SpawnInitializer& initialize);

}  // namespace game
