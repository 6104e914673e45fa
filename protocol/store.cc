#include "protocol/store.h"

namespace game {

std::string GetName(const dtos::store::HCInAppPurchase& pack) { return "store_" + pack.id(); }
std::string GetName(const dtos::store::SCInAppPurchase& pack) { return "store_" + pack.id(); }

void UnitInAppPurchase::AddPurchases(int32_t purchased) {
  stored_->set_purchasedamount(static_cast<int32_t>(int64_t{stored_->purchasedamount()} + purchased));
  PurchasedAmountChanged.Raise();
}

UnitOffer::UnitOffer(Received<dtos::store::UnitOffer> stored) : stored_(std::move(stored)) {
  for (dtos::store::UnitInAppPurchase& unit : *stored_.Message.mutable_unitslisting()) units_.emplace_back(&unit);
}

}  // namespace game
