#include "simulation/abilities/cooldown_modifiers.h"

#include "simulation/entities/entity_extensions.h"
#include "simulation/math/stored_fixed.h"

namespace game {

Fixed SingularityPylonComponent::CooldownMultiplier() const {
  return GetValueForLevel(Owner(), Stored().scooldownreduction());
}

Fixed SingularityPylonComponent::ActivationTime() const {
  return GetValueForLevel(Owner(), Stored().sactivationtime());
}

}  // namespace game
