// The prices of unit upgrades and of unit copies, by rarity.
#pragma once

#include <optional>

#include "schemas/configuration.pb.h"

namespace game {

// Null if the rarity has no category.

const core::UnitUpgradeCategory* GetCategory(const core::UpgradeSettings& settings, core::RarityType rarity);
const core::UnitPurchaseCategory* GetCategory(const core::UnitPurchaseSettings& settings, core::RarityType rarity);

/// The cost from that level to the next. Null below level 1; throws beyond the end of the list.
const core::UnitUpgradeCost* GetUpgradeCost(const core::UpgradeSettings& settings, core::RarityType rarity,
                                            int32_t levelToUpgradeFrom);

/// The price of more copies in soft currency. Each copy costs one base price more than the one before. Empty if the
/// price overflows.
std::optional<int32_t> CalculateStorePrice(const core::UnitPurchaseCategory& category, int32_t amountToPurchase,
                                           int32_t ownedAmount);

}  // namespace game
