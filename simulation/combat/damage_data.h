#pragma once

#include "simulation/math/fixed.h"

namespace game {

class Entity;

/// A single hit, from any source.
struct DamageData {
  Entity* Instigator = nullptr;
  Fixed Power;          // before criticals, armour and modifiers
  Fixed ArmorPiercing;  // subtracted from the target's armour
  bool IsCritical = false;
  bool Hide = false;  // the view doesn't show the hit
};

}  // namespace game
