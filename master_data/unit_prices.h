// What better units and more copies of them cost, by their rarity.
#pragma once

#include <optional>

#include "schemas/configuration.pb.h"

namespace game {

// None if there is nothing for the rarity.

const core::UnitUpgradeCategory* GetCategory(const core::UpgradeSettings& settings, core::RarityType rarity);
const core::UnitPurchaseCategory* GetCategory(const core::UnitPurchaseSettings& settings, core::RarityType rarity);

/// From that level to the next. None below level 1, an error where the list ends.
const core::UnitUpgradeCost* GetUpgradeCost(const core::UpgradeSettings& settings, core::RarityType rarity,
                                            int32_t levelToUpgradeFrom);

/// In soft currency, for so many more copies. Each costs one base price more than the one before. None if nobody could
/// have so much.
std::optional<int32_t> CalculateStorePrice(const core::UnitPurchaseCategory& category, int32_t amountToPurchase,
                                           int32_t ownedAmount);

}  // namespace game
