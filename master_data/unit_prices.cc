#include "master_data/unit_prices.h"

#include <algorithm>
#include <limits>
#include <stdexcept>

namespace game {
namespace {

template <class Categories>
auto Find(const Categories& categories, core::RarityType rarity) -> decltype(&*categories.begin()) {
  for (const auto& category : categories) {
    if (category.rarity() == rarity) return &category;
  }
  return nullptr;
}

bool IsInt32(int64_t value) {
  return value >= std::numeric_limits<int32_t>::min() && value <= std::numeric_limits<int32_t>::max();
}

}  // namespace

const core::UnitUpgradeCategory* GetCategory(const core::UpgradeSettings& settings, core::RarityType rarity) {
  return Find(settings.categories(), rarity);
}

const core::UnitPurchaseCategory* GetCategory(const core::UnitPurchaseSettings& settings, core::RarityType rarity) {
  return Find(settings.categories(), rarity);
}

const core::UnitUpgradeCost* GetUpgradeCost(const core::UpgradeSettings& settings, core::RarityType rarity,
                                            int32_t levelToUpgradeFrom) {
  const core::UnitUpgradeCategory* category = GetCategory(settings, rarity);
  if (!category || levelToUpgradeFrom < 1) return nullptr;
  if (levelToUpgradeFrom > category->costs_size()) {
    throw std::out_of_range("[UpgradeSettings] No cost for level " + std::to_string(levelToUpgradeFrom));
  }
  return &category->costs(levelToUpgradeFrom - 1);
}

std::optional<int32_t> CalculateStorePrice(const core::UnitPurchaseCategory& category, int32_t amountToPurchase,
                                           int32_t ownedAmount) {
  // One of the two factors is even. Halving that one first keeps the product in range.
  const int64_t amount = amountToPurchase;
  const int64_t sum = amount + 2 * int64_t{ownedAmount} + 1;
  const int64_t basePrices = amount % 2 == 0 ? amount / 2 * sum : amount * (sum / 2);
  if (!IsInt32(basePrices) || !IsInt32(basePrices * category.baseprice())) return std::nullopt;
  return static_cast<int32_t>(basePrices * category.baseprice());
}

}  // namespace game
