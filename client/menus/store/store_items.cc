#include "client/menus/store/store_items.h"

#include "client/player/data/player_data_service.h"
#include "client/player/store/iap_service.h"
#include "client/player/store/store_service.h"
#include "client/toolkit/displays/pass_on.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "client/toolkit/text/number_text.h"
#include "engine/canvas/image.h"
#include "engine/text/label.h"

namespace game {

// ---- Keys

void KeyStoreItemDisplay::Describe(Fields& fields) {
  BaseStoreItemDisplay::Describe(fields);
  fields.Add("keyStyles", keyStyles_);
  fields.Add("contextLabel", contextLabel_);
  fields.Add("costLabel", costLabel_);
}

void KeyStoreItemDisplay::OnDataChanged() {
  const Shared<core::GachaKey> key = data_ ? Services::Get<PlayerDataService>().GetKey(data_->id()) : nullptr;
  if (!key) return;
  PassOn(key, *this);
  keyStyles_->SetKeyOriginLabel(*key, *contextLabel_);
  ShowNumber(*costLabel_, data_->hccost());
}

bool KeyStoreItemDisplay::CanAfford() const { return Services::Get<StoreService>().CanAfford(*data_); }

// ---- Currencies

template <class Product>
void BaseCurrencyStoreItemDisplay<Product>::Describe(Fields& fields) {
  BaseStoreItemDisplay<Product>::Describe(fields);
  fields.Add("styles", styles_);
  fields.Add("nameLabel", nameLabel_);
  fields.Add("icon", icon_);
  fields.Add("amountLabel", amountLabel_);
  fields.Add("costLabel", costLabel_);
}

template <class Product>
void BaseCurrencyStoreItemDisplay<Product>::ShowPack(const std::string& name, int32_t amount) {
  nameLabel_->SetTerm(name);
  ShowNumber(*amountLabel_, amount);
  const CurrencyProductStyle* style = styles_->GetEntry(this->data_->id());
  icon_->SetSprite(style ? style->Icon : nullptr);
  icon_->SetEnabled(static_cast<bool>(icon_->GetSprite()));
}

void SoftCurrencyStoreItemDisplay::OnDataChanged() {
  if (!data_) return;
  ShowPack(GetName(*data_), data_->scamount());
  ShowNumber(*costLabel_, data_->hccost());
}

bool SoftCurrencyStoreItemDisplay::CanAfford() const { return Services::Get<StoreService>().CanAfford(*data_); }

void HardCurrencyStoreItemDisplay::OnCreated() {
  BaseStoreItemDisplay::OnCreated();
  Services::Get<IAPService>().StoreAvailabilityChanged.Subscribe<&HardCurrencyStoreItemDisplay::OnDataChanged>(this);
}

void HardCurrencyStoreItemDisplay::OnDataChanged() {
  if (!data_) return;
  ShowPack(GetName(*data_), data_->hcamount());
  costLabel_->SetText(GetPriceTag(*data_));
}

void HardCurrencyStoreItemDisplay::OnFrame() {
  BaseStoreItemDisplay::OnFrame();
  const bool isAvailable = Services::Get<IAPService>().PurchasesAvailable();
  SetState("Available", isAvailable);
  GetComponent<Button>()->SetInteractable(isAvailable);
}

// ---- Units

void UnitStoreItemDisplay::Describe(Fields& fields) {
  BaseStoreItemDisplay::Describe(fields);
  fields.Add("portrait", portrait_);
  fields.Add("priceLabel", priceLabel_);
}

void UnitStoreItemDisplay::OnCreated() {
  BaseStoreItemDisplay::OnCreated();
  Services::Get<StoreService>().PurchasedAmountChanged.Subscribe<&UnitStoreItemDisplay::OnDataChanged>(this);
}

void UnitStoreItemDisplay::OnDataChanged() {
  if (!data_) return;
  portrait_->SetData(data_);
  ShowNumber(*priceLabel_, Services::Get<StoreService>().GetUnitPrice(*data_, 1));
}

void UnitStoreItemDisplay::OnFrame() {
  BaseStoreItemDisplay::OnFrame();
  const bool isSoldOut = data_ && Services::Get<StoreService>().GetRemainingProductAmount(*data_) < 1;
  SetState("SoldOut", isSoldOut);
  SetState("Available", isAvailable_ && !isSoldOut);
}

bool UnitStoreItemDisplay::CanAfford() const { return Services::Get<StoreService>().CanAfford(*data_, 1); }

bool InStockFilter::IsValid(const Shared<UnitInAppPurchase>& unit) const {
  return Services::Get<StoreService>().GetRemainingProductAmount(*unit) > 0;
}

}  // namespace game
