#pragma once

#include <vector>

#include "simulation/combat/damage_data.h"
#include "simulation/math/fixed_vectors.h"

namespace game {

struct EntityImpactData {
  Entity* Target = nullptr;
  DamageData Damage;  // as the target got it
};

/// What one explosion hit.
struct ImpactData {
  Fixed Time;
  Fixed3 Position;
  std::vector<EntityImpactData> Targets;  // in the order of the hits, with those that have no health
};

}  // namespace game
