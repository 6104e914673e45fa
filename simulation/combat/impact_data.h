#pragma once

#include <vector>

#include "simulation/combat/damage_data.h"
#include "simulation/math/fixed_vectors.h"

namespace game {

struct EntityImpactData {
  Entity* Target = nullptr;
  DamageData Damage;  // as passed to the target, with the attacker's modifiers
};

/// What one explosion hit.
struct ImpactData {
  Fixed Time;
  Fixed3 Position;
  std::vector<EntityImpactData> Targets;  // in hit order, including entities without health
};

}  // namespace game
