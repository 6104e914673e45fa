#include "master_data/unit_upgrades.h"

#include <algorithm>

#include "master_data/unit_prices.h"
#include "simulation/entities/entity_extensions.h"

namespace game {

const core::RankUpRequirement* GetRankUpRequirementAt(const Entity* unit, int32_t level) {
  const auto* requirements = GetRankUpRequirements(unit);
  if (!requirements) return nullptr;
  const auto found = std::ranges::find(*requirements, level, &core::RankUpRequirement::sunitlevel);
  return found == requirements->end() ? nullptr : &*found;
}

std::optional<UnitUpgrade> GetNextUpgrade(const Entity* unit, int32_t level, const core::UpgradeSettings& settings) {
  const core::UnitUpgradeCategory* category = GetCategory(settings, GetRarityType(unit));
  if (!category || level < 1 || level > category->costs_size() || level >= GetMaxLevel(unit)) return std::nullopt;
  const core::UnitUpgradeCost* cost = GetUpgradeCost(settings, GetRarityType(unit), level);
  return UnitUpgrade{cost->costxp(), cost->costcurrency(), GetRankUpRequirementAt(unit, level)};
}

}  // namespace game
