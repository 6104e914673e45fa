/*
 * Answers questions about an army message by going through its units in their stored order.
 */
#include "simulation/match/playable_army.h"

#include <fmt/format.h>

#include "simulation/entities/entity_extensions.h"

namespace game {

std::vector<std::string> GetUnitIds(const core::PlayableArmy& army) {
  std::vector<std::string> ids;
  for (const core::PlayableUnit& unit : army.units()) ids.push_back(unit.id());
  return ids;
}

int32_t GetLevel(const core::PlayableArmy& army, const std::string& entityId, const IReadOnlyEntitySet& entityLookup) {
  for (const core::PlayableUnit& unit : army.units()) {
    // Tested before the lookup, so this unit needs no blueprint. Units ahead of the match do: an
    // unknown one throws, even if a later unit would have matched.
    if (unit.id() == entityId) return unit.level();
    const Entity* blueprint = entityLookup.Get(unit.id());
    if (!blueprint) {
      throw std::runtime_error(
          fmt::format("[PlayableArmy] Entity ({0}) in army is not known in entity-lookup", unit.id()));
    }
    if (HasPower(blueprint, entityId)) return unit.level();
  }
  return -1;
}

}  // namespace game
