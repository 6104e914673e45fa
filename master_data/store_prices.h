// What the store's goods cost, and how much of them there is. Client and server calculate alike, because the server
// only sells at the price that the client has shown.
#pragma once

#include <google/protobuf/repeated_ptr_field.h>

#include <cstdint>
#include <optional>

#include "schemas/configuration.pb.h"
#include "schemas/protocol/store.pb.h"

namespace game {

/// Under this id, players buy any amount of soft currency instead of a pack.
inline constexpr char CONVERSION_PRODUCT_ID[] = "custom_sc";

using HardCurrencyPacks = google::protobuf::RepeatedPtrField<dtos::store::HCInAppPurchase>;
using SoftCurrencyPacks = google::protobuf::RepeatedPtrField<dtos::store::SCInAppPurchase>;

/// The smallest pack that holds that much, or else the largest. Null without packs.
const dtos::store::HCInAppPurchase* GetCheapestPack(const HardCurrencyPacks& packs, int32_t requiredAmount);
/// The cheapest pack that holds that much, or else the largest. Null without packs.
const dtos::store::SCInAppPurchase* GetCheapestPack(const SoftCurrencyPacks& packs, int32_t requiredAmount);

/// The price of any amount of soft currency, at the rate of the pack that fits best. It is rounded up, and never below
/// that of a smaller pack, so that no way of dividing a purchase saves anything. Empty if it can't be bought.
std::optional<int32_t> GetHardCurrencyPrice(const SoftCurrencyPacks& packs, int32_t softCurrency);

/// How many copies of a unit can still be bought from an offer.
int32_t GetRemainingCopies(const core::UnitPurchaseCategory& category, int32_t purchasedAmount);

}  // namespace game
