// What a unit's next level takes. The client shows it, and the server charges it.
#pragma once

#include <optional>

#include "schemas/configuration.pb.h"
#include "simulation/entities/entity.h"

namespace game {

struct UnitUpgrade {
  int32_t Xp = 0;
  int32_t SoftCurrency = 0;
  const core::RankUpRequirement* RankUp = nullptr;  // the catalysts, if the upgrade starts a new rank
};

/// The catalysts that the upgrade from that level takes, or null if it is a plain level-up.
const core::RankUpRequirement* GetRankUpRequirementAt(const Entity* unit, int32_t level);

/// The upgrade from that level to the next. Nullopt if the unit is at its highest level, or the level has no price.
std::optional<UnitUpgrade> GetNextUpgrade(const Entity* unit, int32_t level, const core::UpgradeSettings& settings);

}  // namespace game
