/*
 * Checks both directions of the link between units with ranks and their catalysts. The two checks
 * are independent: neither one tests that a catalyst and its owner name each other.
 */
#include "simulation/units/collection_components.h"

#include <fmt/format.h>

#include "simulation/entities/data_check.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/entity_set.h"

namespace game {

void RankUpComponent::Check(DataCheck* check) const {
  for (int i = 0; i < Requirements().size(); ++i) {
    const std::string& id = Requirements()[i].scatalysttype();
    const Entity* catalyst = check->Entities().Get(id);
    // An id that is not in the entity set is reported just like one that names something else.
    check->Advise(catalyst && IsCatalyst(catalyst), fmt::format("sRequirements[{}].sCatalystType", i),
                  fmt::format("names '{}', which is no catalyst", id));
  }
}

void CatalystComponent::Check(DataCheck* check) const {
  const Entity* owner = check->Entities().Get(CatalystOwner());
  check->Advise(owner && GetRankUpRequirements(owner), "sCatalystOwner",
                fmt::format("names '{}', which has no ranks", CatalystOwner()));
}

}  // namespace game
