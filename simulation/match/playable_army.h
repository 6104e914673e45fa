#pragma once

#include <string>
#include <vector>

#include "schemas/players.pb.h"
#include "simulation/entities/entity_set.h"

namespace game {

std::vector<std::string> GetUnitIds(const core::PlayableArmy& army);

/// The level at which the army brings a unit or a power into battle: that of the first unit that is it or has it. -1 if
/// the army hasn't got it.
int32_t GetLevel(const core::PlayableArmy& army, const std::string& entityId, const IReadOnlyEntitySet& entityLookup);

}  // namespace game
