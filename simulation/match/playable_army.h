#pragma once

#include <string>
#include <vector>

#include "schemas/players.pb.h"
#include "simulation/entities/entity_set.h"

namespace game {

std::vector<std::string> GetUnitIds(const core::PlayableArmy& army);

/// The level of a unit or power in the army: the level of the first unit that has this id or this power. Returns -1 if
/// the army has neither.
int32_t GetLevel(const core::PlayableArmy& army, const std::string& entityId, const IReadOnlyEntitySet& entityLookup);

}  // namespace game
