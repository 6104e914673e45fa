#include "master_data/store_prices.h"

#include <algorithm>
#include <limits>

namespace game {
namespace {

/// The first pack with the lowest price among those that hold enough, or else the first with the highest amount.
template <class Packs, class Amount, class Price>
auto FindBestPack(const Packs& packs, int32_t requiredAmount, Amount amountOf, Price priceOf)
    -> decltype(&*packs.begin()) {
  decltype(&*packs.begin()) best = nullptr;
  for (const auto& pack : packs) {
    if (amountOf(pack) >= requiredAmount && (!best || priceOf(pack) < priceOf(*best))) best = &pack;
  }
  if (best || packs.empty()) return best;
  return &*std::ranges::max_element(packs, {}, amountOf);
}

}  // namespace

const dtos::store::HCInAppPurchase* GetCheapestPack(const HardCurrencyPacks& packs, int32_t requiredAmount) {
  const auto amount = [](const dtos::store::HCInAppPurchase& pack) { return pack.hcamount(); };
  return FindBestPack(packs, requiredAmount, amount, amount);
}

const dtos::store::SCInAppPurchase* GetCheapestPack(const SoftCurrencyPacks& packs, int32_t requiredAmount) {
  return FindBestPack(
      packs, requiredAmount, [](const dtos::store::SCInAppPurchase& pack) { return pack.scamount(); },
      [](const dtos::store::SCInAppPurchase& pack) { return pack.hccost(); });
}

std::optional<int32_t> GetHardCurrencyPrice(const SoftCurrencyPacks& packs, int32_t softCurrency) {
  const dtos::store::SCInAppPurchase* best = GetCheapestPack(packs, softCurrency);
  if (!best || best->scamount() < 1 || softCurrency < 1) return std::nullopt;
  int64_t price = (int64_t{softCurrency} * best->hccost() + best->scamount() - 1) / best->scamount();
  for (const dtos::store::SCInAppPurchase& pack : packs) {
    if (pack.scamount() <= softCurrency) price = std::max<int64_t>(price, pack.hccost());
  }
  if (price > std::numeric_limits<int32_t>::max()) return std::nullopt;
  return static_cast<int32_t>(std::max<int64_t>(price, 1));
}

int32_t GetRemainingCopies(const core::UnitPurchaseCategory& category, int32_t purchasedAmount) {
  return std::max(0, category.maxpurchases() - purchasedAmount);
}

}  // namespace game
