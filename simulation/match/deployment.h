#pragma once

#include "simulation/match/capabilities.h"
#include "simulation/math/fixed_vectors.h"

namespace game {

/// Spawns the blueprint, or its whole squad, around the point, facing the centre of the battlefield.
void SpawnGroup(SpawnMethod* spawner, const Entity* blueprint, const Fixed2& point, const SpawnInitializer& initialize);

}  // namespace game
