/*
 * Runs the purchases of gems, gold and units through one shared sequence: check the product, check
 * the funds, pay, report the result. When funds are short, the popup sends an event with the
 * missing currency's product and stays open until a "Continue" input brings the outcome. Such
 * steps can stack: a unit may need gold, and that gold may need gems. The subclasses supply the
 * price check, the product to trade in and the store call, and redraw themselves when their data
 * changes. The input blocker marks a running transaction and holds off leaving.
 */
#include "client/menus/store/buy_popups.h"

#include <algorithm>

#include "base/log.h"
#include "client/player/data/player_data_service.h"
#include "client/player/store/iap_service.h"
#include "client/player/store/store_service.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "client/toolkit/text/number_text.h"
#include "client/toolkit/text/timer_displays.h"
#include "engine/canvas/image.h"
#include "engine/text/label.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/entity_library.h"

namespace game {
namespace {

/// The pack for a player who lacks so many gems.
std::optional<DataChannelEntry> GetMissingPack(int32_t price) {
  const StoreService& store = Services::Get<StoreService>();
  // At a price of 100 with 70 gems in hand, 30 are missing, and the cheapest pack for 30 is looked
  // up.
  const int32_t missing = price - store.GetHardCurrency();
  // Nothing missing and no fitting pack both give an empty result, which `InitiatePurchase` treats
  // as a failure.
  const auto pack = missing < 1 ? nullptr : store.GetCheapestHardCurrencyPack(missing);
  if (!pack) return std::nullopt;
  // The key is that of the popup which will read the entry, so its `InitializeData` finds the
  // pack.
  return DataChannelEntry(InsufficientHardCurrencyPopup::PRODUCT_PARAMETER, pack);
}

}  // namespace

// ---- BaseBuyPopup

template <class Product>
void BaseBuyPopup<Product>::Describe(Fields& fields) {
  BaseObjectDisplay<Product>::Describe(fields);
  fields.Add("inputBlocker", inputBlocker_);
  fields.Add("purchased", purchased_);
  fields.Add("InitiatePurchase", &BaseBuyPopup::InitiatePurchase);
}

template <class Product>
void BaseBuyPopup<Product>::ReceiveInput(const std::string& inputEvent, const EventData& eventData) {
  // Inputs other than "Continue" and "Leave" are taken as ones that carry new product data.
  if (inputEvent == CONTINUE_PURCHASE_INPUT) {
    // A missing result counts as failed, so the purchase can't go on by mistake.
    ContinuePurchase(eventData->Get(PURCHASE_RESULT_PARAMETER, PurchaseResult::Failed));
  } else if (inputEvent != LEAVE_INPUT) {
    InitializeData(*eventData);
  } else if (IsInputEnabled()) {
    // Reached only while no transaction runs; a "Leave" during payment is dropped.
    EndPurchase(PurchaseResult::Canceled);
  }
}

template <class Product>
void BaseBuyPopup<Product>::InitiatePurchase() {
  // An amount has no null state, so this check is compiled just for shared products. It is what
  // lets `PerformTransaction` and the price checks dereference `data_` from here on.
  if constexpr (!std::is_arithmetic_v<Product>) {
    if (!this->data_) {
      Log::Error("[PURCHASE] Purchase initiated before a product was set.");
      return EndPurchase(PurchaseResult::Failed);
    }
  }
  // Popups that don't override `CanAfford` always pay here and never trade in.
  if (CanAfford()) return Pay();
  const std::optional<DataChannelEntry> product = GetTradeInProduct();
  // The popup doesn't end here. It waits for `ContinuePurchase`, with its product still set.
  if (product) return SendEvent(PURCHASE_TRADEIN_PRODUCT_OUTPUT, {*product});
  Log::Error("[PURCHASE] Purchase handler claims to have trade-in product, but no trade-in product was found.");
  EndPurchase(PurchaseResult::Failed);
}

// Takes up the purchase after the missing currency was offered. A cancel or failure there ends
// this purchase with the same result.
template <class Product>
void BaseBuyPopup<Product>::ContinuePurchase(PurchaseResult result) {
  if (result != PurchaseResult::Success) return EndPurchase(result);
  // The funds are checked again, but a second shortage fails instead of offering another product,
  // so the popups can't go round in circles.
  CanAfford() ? Pay() : EndPurchase(PurchaseResult::Failed);
}

template <class Product>
void BaseBuyPopup<Product>::Pay() {
  // Raised before the store call, so that the handler's lowering comes last even if the result
  // arrives at once.
  inputBlocker_->SetActive(true);
  // When the result arrives, input is enabled first, then a success raises `purchased_`, and
  // `OnTransactionEnded` comes last because it may end the popup.
  PerformTransaction({this, [this](PurchaseResult result) {
                        inputBlocker_->SetActive(false);
                        if (result == PurchaseResult::Success) purchased_.Raise();
                        OnTransactionEnded(result);
                      }});
}

template <class Product>
void BaseBuyPopup<Product>::EndPurchase(PurchaseResult result) {
  // Anything but success and cancel is sent as "Failed". The exact result travels along as a
  // parameter.
  const char* output = result == PurchaseResult::Success    ? PURCHASE_SUCCEEDED_OUTPUT
                       : result == PurchaseResult::Canceled ? PURCHASE_CANCELED_OUTPUT
                                                            : PURCHASE_FAILED_OUTPUT;
  SendEvent(output, {{PURCHASE_RESULT_PARAMETER, result}});
}

// ---- Gems for money

void BuyHardCurrencyPopup::PerformTransaction(PurchaseResultHandler done) {
  Services::Get<StoreService>().PurchaseHardCurrency(*data_, std::move(done));
}

void InsufficientHardCurrencyPopup::Describe(Fields& fields) {
  BaseBuyPopup::Describe(fields);
  fields.Add("styles", styles_);
  fields.Add("productTitleDisplay", productTitleDisplay_);
  fields.Add("productAmountDisplay", productAmountDisplay_);
  fields.Add("productIconDisplay", productIconDisplay_);
  fields.Add("priceLabel", priceLabel_);
  fields.Add("buySection", buySection_);
  fields.Add("notAvailableSection", notAvailableSection_);
  fields.Add("OpenStore", &InsufficientHardCurrencyPopup::OpenStore);
}

void InsufficientHardCurrencyPopup::OnCreated() {
  // Purchases can become available or unavailable while the popup is open, so the sections are
  // chosen anew.
  Follow<&InsufficientHardCurrencyPopup::OnDataChanged>(Services::Get<IAPService>().StoreAvailabilityChanged);
}

void InsufficientHardCurrencyPopup::OnDataChanged() {
  // The product is tested as well, so without one the popup shows the unavailable section and the
  // lines that dereference it are skipped.
  const bool isAvailable = data_ && Services::Get<IAPService>().PurchasesAvailable();
  buySection_->SetActive(isAvailable);
  notAvailableSection_->SetActive(!isAvailable);
  if (!isAvailable) return;
  // A product without a style entry gets no icon but is still offered.
  const CurrencyProductStyle* style = styles_->GetEntry(data_->id());
  productIconDisplay_->SetSprite(style ? style->Icon : nullptr);
  productTitleDisplay_->SetTerm(GetName(*data_));
  ShowNumber(*productAmountDisplay_, data_->hcamount());
  priceLabel_->SetText(GetPriceTag(*data_));
}

void InsufficientHardCurrencyPopup::PerformTransaction(PurchaseResultHandler done) {
  Services::Get<StoreService>().PurchaseHardCurrency(*data_, std::move(done));
}

void InsufficientHardCurrencyPopup::OpenStore() {
  // Just sends the event; the purchase isn't ended here.
  SendEvent(STORE_OUTPUT, {{STORE_CATEGORY_PARAMETER, StoreCategory::HardCurrency}});
}

// ---- Gold for gems

void BuySoftCurrencyPopup::Describe(Fields& fields) {
  BaseBuyPopup::Describe(fields);
  fields.Add("styles", styles_);
  fields.Add("nameLabel", nameLabel_);
  fields.Add("amountLabel", amountLabel_);
  fields.Add("icon", icon_);
  fields.Add("button", button_);
}

void BuySoftCurrencyPopup::OnDataChanged() {
  // Without a product the widgets stay as they are.
  if (!data_) return;
  const CurrencyProductStyle* style = styles_->GetEntry(data_->id());
  icon_->SetSprite(style ? style->Icon : nullptr);
  nameLabel_->SetTerm(GetName(*data_));
  ShowNumber(*amountLabel_, data_->scamount());
  button_->SetData({.Gems = data_->hccost()});
}

bool BuySoftCurrencyPopup::CanAfford() const { return Services::Get<StoreService>().CanAfford(*data_); }

std::optional<DataChannelEntry> BuySoftCurrencyPopup::GetTradeInProduct() const {
  // Passes the whole gem cost, as `GetMissingPack` subtracts what the player already has.
  return GetMissingPack(data_->hccost());
}

void BuySoftCurrencyPopup::PerformTransaction(PurchaseResultHandler done) {
  Services::Get<StoreService>().PurchaseSoftCurrency(*data_, std::move(done));
}

void InsufficientSoftCurrencyPopup::Describe(Fields& fields) {
  BaseBuyPopup::Describe(fields);
  fields.Add("requiredSoftCurrencyLabel", requiredSoftCurrencyLabel_);
  fields.Add("purchaseButton", purchaseButton_);
}

// `data_` is the amount of gold that is lacking, not a product.
void InsufficientSoftCurrencyPopup::OnDataChanged() {
  ShowNumber(*requiredSoftCurrencyLabel_, data_);
  const std::optional<int32_t> price = Services::Get<StoreService>().GetHardCurrencyPriceForSoftCurrency(data_);
  // Without a gem price the button shows 0 and can't be pressed.
  purchaseButton_->SetData({.Gems = price.value_or(0)});
  purchaseButton_->SetInteractable(price.has_value());
}

bool InsufficientSoftCurrencyPopup::CanAfford() const {
  return Services::Get<StoreService>().CanAffordSoftCurrencyAmount(data_);
}

std::optional<DataChannelEntry> InsufficientSoftCurrencyPopup::GetTradeInProduct() const {
  const std::optional<int32_t> price = Services::Get<StoreService>().GetHardCurrencyPriceForSoftCurrency(data_);
  // A missing price gives no product, so the purchase ends as failed.
  return price ? GetMissingPack(*price) : std::nullopt;
}

void InsufficientSoftCurrencyPopup::PerformTransaction(PurchaseResultHandler done) {
  Services::Get<StoreService>().PurchaseSoftCurrencyAmount(data_, std::move(done));
}

// ---- Units for gold

void BuyUnitPopup::BuyUnitDisplay::Describe(Fields& fields) {
  fields.Add("root", Root);
  fields.Add("portrait", Portrait);
  fields.Add("amountRoot", AmountRoot);
  fields.Add("amountNumber", AmountNumber);
  fields.Add("purchaseSettings", PurchaseSettings);
}

void BuyUnitPopup::BuyUnitDisplay::Draw(const Shared<UnitInAppPurchase>& product, int32_t copies) {
  Portrait->SetData(product);
  const StoreService& store = Services::Get<StoreService>();
  const bool isForSale = store.GetRemainingProductAmount(*product) > 0;
  AmountRoot->SetActive(isForSale);
  // Stops before the price is asked for, since a sold-out unit would pass 0 copies from the second
  // display.
  if (!isForSale) return;
  ShowNumbers(*AmountNumber, "×{}", {copies});
  PurchaseSettings->SetData({.Gold = store.GetUnitPrice(*product, copies)});
}

void BuyUnitPopup::Describe(Fields& fields) {
  BaseBuyPopup::Describe(fields);
  fields.Add("nameLabel", nameLabel_);
  fields.Add("offerTimer", offerTimer_);
  fields.Add("soldOutHeader", soldOutHeader_);
  fields.Add("unitsRemainingHeader", unitsRemainingHeader_);
  fields.Add("numberRemainingText", numberRemainingText_);
  fields.Add("risingPriceHint", risingPriceHint_);
  fields.Add("singleUnitDisplay", singleUnitDisplay_);
  fields.Add("multiUnitDisplay", multiUnitDisplay_);
  fields.Add("BuyOne", &BuyUnitPopup::BuyOne);
  fields.Add("BuyAll", &BuyUnitPopup::BuyAll);
}

void BuyUnitPopup::OnCreated() {
  // A purchase lowers the remaining number, and this redraws the popup, which stays open after a
  // success.
  Services::Get<StoreService>().PurchasedAmountChanged.Subscribe<&BuyUnitPopup::OnDataChanged>(this);
}

/// What is under way, here or in a popup above, ends first.
void BuyUnitPopup::FlowUpdate(bool active) {
  if (active && offerTimer_->Expired() && IsInputEnabled()) EndPurchase(PurchaseResult::Canceled);
}

void BuyUnitPopup::InitializeData(const DataChannel& data) {
  // The end time and the product are each applied only if the data has them, so input without an
  // end time leaves the timer alone.
  if (data.Has(END_TIME_PARAMETER.ID)) offerTimer_->SetEndTime(data.Get(END_TIME_PARAMETER));
  BaseBuyPopup::InitializeData(data);
}

void BuyUnitPopup::OnDataChanged() {
  if (!data_) return;
  // With 3 left, the displays offer ×1 and ×3. With 1 left, only the single one is shown, and with
  // 0 the sold-out header appears.
  const int32_t remaining = Services::Get<StoreService>().GetRemainingProductAmount(*data_);
  nameLabel_->SetTerm(GetName(Services::Get<PlayerDataService>().Blueprints()->Get(data_->Stored().id())));
  numberRemainingText_->SetVariable("NUM", remaining);
  soldOutHeader_->SetActive(remaining < 1);
  unitsRemainingHeader_->SetActive(remaining > 0);
  singleUnitDisplay_.Draw(data_, 1);
  multiUnitDisplay_.Draw(data_, remaining);
  // For a single remaining copy, this display would repeat the offer of the other one.
  multiUnitDisplay_.Root->SetActive(remaining > 1);
  risingPriceHint_->SetActive(remaining > 1);
}

void BuyUnitPopup::BuyAll() { Buy(Services::Get<StoreService>().GetRemainingProductAmount(*data_)); }

void BuyUnitPopup::Buy(int32_t amount) {
  // Stored before the purchase starts, because the price check, the trade-in and the payment all
  // read it. It also lasts through a currency popup, so the purchase resumes with the same number
  // of copies.
  purchaseAmount_ = amount;
  InitiatePurchase();
}

bool BuyUnitPopup::CanAfford() const { return Services::Get<StoreService>().CanAfford(*data_, purchaseAmount_); }

// Asks for just the difference: copies that cost 500 together, with 350 gold in hand, give 150.
// The next popup takes that number as its product.
std::optional<DataChannelEntry> BuyUnitPopup::GetTradeInProduct() const {
  const StoreService& store = Services::Get<StoreService>();
  return DataChannelEntry(InsufficientSoftCurrencyPopup::PRODUCT_PARAMETER,
                          store.GetUnitPrice(*data_, purchaseAmount_) - store.GetSoftCurrency());
}

void BuyUnitPopup::PerformTransaction(PurchaseResultHandler done) {
  Services::Get<StoreService>().PurchaseUnit(*data_, purchaseAmount_, std::move(done));
}

// Replaces the base behaviour of ending each time: a success keeps the popup open for more copies,
// while a cancel or failure ends it.
void BuyUnitPopup::OnTransactionEnded(PurchaseResult result) {
  if (result != PurchaseResult::Success) EndPurchase(result);
}

}  // namespace game
