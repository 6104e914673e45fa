/*
 * Runs a card's deploy point through the validators that are registered for it.
 */
#include "client/battle/hud/cards/card_decorator.h"

#include <algorithm>

#include "client/battle/input/position_validators.h"

namespace game {

// Takes out one entry: a validator registered twice stays once, and an unknown one changes
// nothing.
void ICardDecorator::UnregisterDeployValidator(const Ref<IDeployValidator>& validator) {
  const auto found = std::find(deployValidators_.begin(), deployValidators_.end(), validator);
  if (found != deployValidators_.end()) deployValidators_.erase(found);
}

bool ICardDecorator::ValidateDeploy(Fixed3* deployWorldPoint) const {
  // The loop runs over a copy, so a validator may unregister itself while it is asked. With no
  // validators the point is accepted.
  for (const Ref<IDeployValidator>& validator : std::vector(deployValidators_)) {
    if (validator && !validator->ValidateDeploy(deployWorldPoint)) return false;
  }
  return true;
}

}  // namespace game
