#pragma once

#include "simulation/math/fixed.h"

namespace game {

class Entity;

/// One hit, whatever dealt it.
struct DamageData {
  Entity* Instigator = nullptr;
  Fixed Power;          // before criticals, armour and modifiers
  Fixed ArmorPiercing;  // is taken off the target's armour
  bool IsCritical = false;
  bool Hide = false;  // from the view
};

}  // namespace game
