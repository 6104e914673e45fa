#include "simulation/abilities/cooldown_modifiers.h"

#include "simulation/entities/data_check.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/math/stored_fixed.h"

namespace game {

Fixed SingularityPylonComponent::CooldownMultiplier() const {
  return GetValueForLevel(Owner(), Stored().scooldownreduction());
}

void SingularityPylonComponent::Check(DataCheck* check) const {
  for (const core::SFixed& reduction : Stored().scooldownreduction()) {
    check->Require(ToFixed(reduction) != 1, "sCooldownReduction",
                   "takes all of the cooldown, and couldn't give it back");
  }
}

Fixed SingularityPylonComponent::ActivationTime() const {
  return GetValueForLevel(Owner(), Stored().sactivationtime());
}

}  // namespace game
