#include "client/menus/store/store_screen.h"

#include <algorithm>
#include <utility>

#include "base/log.h"
#include "client/menus/store/buy_popups.h"
#include "client/menus/store/store_items.h"
#include "client/menus/store/store_widgets.h"
#include "client/menus/widgets/menu_buttons.h"
#include "client/player/data/player_data_service.h"
#include "client/player/store/iap_service.h"
#include "client/player/store/store_service.h"
#include "client/toolkit/lists/scroll_rect_smooth_position_setter.h"
#include "client/toolkit/text/timer_displays.h"
#include "engine/assets/codecs.h"
#include "protocol/countdowns.h"

namespace game {
namespace {

using KeyList = List<Shared<dtos::store::KeyInAppPurchase>>;

/// The stall is filled column after column. So the story's keys stand above those of the arenas, as far as there are
/// both.
KeyList InTwoRows(const KeyList& keys) {
  std::vector<Shared<dtos::store::KeyInAppPurchase>> upper, lower, sorted;
  for (const auto& key : *keys) (key->type() == dtos::store::PvP ? lower : upper).push_back(key);
  for (size_t i = 0; i < std::max(upper.size(), lower.size()); ++i) {
    if (i < upper.size()) sorted.push_back(upper[i]);
    if (i < lower.size()) sorted.push_back(lower[i]);
  }
  return MakeList(std::move(sorted));
}

}  // namespace

// ---- Sections

void HardCurrencyStoreItemCollectionDisplay::Describe(Fields& fields) {
  BaseObjectCollectionDisplay::Describe(fields);
  fields.Add("notAvailableObject", notAvailableObject_);
}

void HardCurrencyStoreItemCollectionDisplay::OnCreated() {
  Follow<&HardCurrencyStoreItemCollectionDisplay::ShowAvailability>(
      Services::Get<IAPService>().StoreAvailabilityChanged);
}

void HardCurrencyStoreItemCollectionDisplay::ShowAvailability() {
  notAvailableObject_->SetAsLastSibling();
  notAvailableObject_->SetActive(!Services::Get<IAPService>().PurchasesAvailable());
}

void UnitOfferDisplay::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("timer", timer_);
  fields.Add("units", units_);
}

void UnitOfferDisplay::OnCreated() {
  timer_->TimerDone.Subscribe<&UnitOfferDisplay::ShowExpiry>(this);
  // The same offer can come again with another time left.
  Services::Get<StoreService>().UnitOfferUpdated.Subscribe<&UnitOfferDisplay::ShowTimeLeft>(this);
}

void UnitOfferDisplay::OnDataChanged() {
  units_->SetData(Services::Get<StoreService>().UnitProducts());
  ShowTimeLeft();
}

void UnitOfferDisplay::ShowTimeLeft() {
  timer_->SetEndTime(data_ ? EndsAt(data_->Stored()) : Time().UtcNow());
  ShowExpiry();
}

void UnitOfferDisplay::ShowExpiry() {
  for (const auto& unit : units_->ElementDisplays()) {
    unit->Root().GetComponent<UnitStoreItemDisplay>()->SetAvailable(!timer_->Expired());
  }
}

// ---- StoreScreen

void StoreScreen::Describe(Fields& fields) {
  fields.Add("scrollRectPosition", scrollRectPosition_);
  fields.Add("unitSectionRoot", unitSectionRoot_);
  fields.Add("keySectionRoot", keySectionRoot_);
  fields.Add("softCurrencySectionRoot", softCurrencySectionRoot_);
  fields.Add("hardCurrencySectionRoot", hardCurrencySectionRoot_);
  fields.Add("emptyNotice", emptyNotice_);
  fields.Add("unitOfferDisplay", unitOfferDisplay_);
  fields.Add("keyCollectionDisplay", keyCollectionDisplay_);
  fields.Add("softCurrencyCollectionDisplay", softCurrencyCollectionDisplay_);
  fields.Add("hardCurrencyCollectionDisplay", hardCurrencyCollectionDisplay_);
}

void StoreScreen::OnStart() {
  Follow<&StoreScreen::UpdateStandardProducts>(Services::Get<StoreService>().ProductListingUpdated);
  Follow<&StoreScreen::UpdateUnitOffer>(Services::Get<StoreService>().UnitOfferUpdated);
}

void StoreScreen::UpdateStandardProducts() {
  const StoreService& store = Services::Get<StoreService>();
  keyCollectionDisplay_->SetData(InTwoRows(store.KeyProducts()));
  softCurrencyCollectionDisplay_->SetData(store.SoftCurrencyProducts());
  hardCurrencyCollectionDisplay_->SetData(store.HardCurrencyProducts());
  ShowSections();
}

void StoreScreen::UpdateUnitOffer() {
  unitOfferDisplay_->SetData(Services::Get<StoreService>().UnitOffer());
  ShowSections();
}

void StoreScreen::ShowSections() {
  const StoreService& store = Services::Get<StoreService>();
  const bool hasUnits = !store.UnitProducts()->empty(), hasKeys = !store.KeyProducts()->empty();
  const bool hasGold = !store.SoftCurrencyProducts()->empty(), hasGems = !store.HardCurrencyProducts()->empty();
  unitSectionRoot_->SetActive(hasUnits);
  keySectionRoot_->SetActive(hasKeys);
  softCurrencySectionRoot_->SetActive(hasGold);
  hardCurrencySectionRoot_->SetActive(hasGems);
  emptyNotice_->SetActive(!hasUnits && !hasKeys && !hasGold && !hasGems);
}

void StoreScreen::ReceiveInput(const std::string&, const EventData& eventData) {
  if (!eventData->Has(STORE_CATEGORY_PARAMETER.ID)) return;
  const Ref<SceneObject> sections[] = {unitSectionRoot_, keySectionRoot_, softCurrencySectionRoot_,
                                       hardCurrencySectionRoot_};  // in the order of `StoreCategory`
  const auto category = static_cast<size_t>(eventData->Get(STORE_CATEGORY_PARAMETER));
  if (category >= std::size(sections)) {
    return Log::Error("[STORE] Unable to find section index for category {}", category);
  }
  scrolling_.Stop();
  scrolling_ = Start(ScrollTo(sections[category]));
}

/// The sections are drawn first, if the screen has just opened.
Routine StoreScreen::ScrollTo(Ref<SceneObject> section) {
  co_await NextFrame();
  if (section->IsActiveSelf()) scrollRectPosition_->SetPositionToItem(static_cast<int>(section->SiblingIndex()), false);
}

// ---- A tap on something

void StoreScreen::Purchase(const Shared<UnitInAppPurchase>& product) {
  Log::Info("[STORE] Buy product {}", product->Stored().id());
  SendEvent(UNIT_BUY_EVENT, {{BuyUnitPopup::PRODUCT_PARAMETER, product},
                             {BuyUnitPopup::END_TIME_PARAMETER, EndsAt(unitOfferDisplay_->Data()->Stored())}});
}

void StoreScreen::Purchase(const Shared<dtos::store::KeyInAppPurchase>& product) {
  Log::Info("[STORE] Buy product {}", product->id());
  SendEvent(KEY_BUY_EVENT, {{OpenKeyInspector::KEY, Services::Get<PlayerDataService>().GetKey(product->id())},
                            {KEY_COST_PARAMETER, product->hccost()}});
}

void StoreScreen::Purchase(const Shared<dtos::store::SCInAppPurchase>& product) {
  Log::Info("[STORE] Buy product {}", product->id());
  SendEvent(SOFTCURRENCY_BUY_EVENT, {{BuySoftCurrencyPopup::PRODUCT_PARAMETER, product}});
}

void StoreScreen::Purchase(const Shared<dtos::store::HCInAppPurchase>& product) {
  Log::Info("[STORE] Buy product {}", product->id());
  SendEvent(HARDCURRENCY_BUY_EVENT, {{BuyHardCurrencyPopup::PRODUCT_PARAMETER, product}});
}

}  // namespace game
