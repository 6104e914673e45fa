/*
 * Checks that each power id of a hero, apart from empty ones, names a blueprint that is a power.
 */
#include "simulation/units/hero_components.h"

#include "simulation/entities/data_check.h"
#include "simulation/entities/entity_extensions.h"

namespace game {

void HeroComponent::Check(DataCheck* check) const {
  for (const std::string& power : Powers()) {
    if (power.empty()) continue;
    const Entity* blueprint = check->RequireBlueprint("sPowers", power);
    // The null test comes first, so IsPower never gets a null blueprint.
    check->Require(blueprint && IsPower(blueprint), "sPowers", "names '" + power + "', which is no power");
  }
}

}  // namespace game
