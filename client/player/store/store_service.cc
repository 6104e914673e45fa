#include "client/player/store/store_service.h"

#include <google/protobuf/util/message_differencer.h>

#include <algorithm>
#include <utility>

#include "base/log.h"
#include "client/content/documents.h"
#include "client/player/data/player_data_service.h"
#include "client/player/store/iap_service.h"
#include "master_data/unit_prices.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/entity_library.h"

namespace game {
namespace {

/// The elements, each of which keeps the whole message alive.
template <class Message, class Element>
List<Shared<Element>> ShareEach(const Shared<Message>& message,
                                const google::protobuf::RepeatedPtrField<Element>& elements) {
  std::vector<Shared<Element>> shared;
  for (const Element& element : elements) shared.emplace_back(message, &element);
  return MakeList(std::move(shared));
}

UnitInAppPurchase* FindUnit(game::UnitOffer& offer, const std::string& id) {
  const auto found =
      std::ranges::find_if(offer.UnitsListing(), [&](const auto& unit) { return unit.Stored().id() == id; });
  return found == offer.UnitsListing().end() ? nullptr : &*found;
}

/// A login sends the offer again. It may know of purchases that were under way when the connection broke.
bool TryUpdate(game::UnitOffer& offer, const Received<dtos::store::UnitOffer>& again) {
  const dtos::store::UnitOffer& received = again.Message;
  const dtos::store::UnitOffer& known = offer.Stored().Message;
  constexpr auto ID = &dtos::store::UnitInAppPurchase::id;
  if (known.endsutc() != received.endsutc() ||
      !std::ranges::equal(known.unitslisting(), received.unitslisting(), {}, ID, ID)) {
    return false;
  }
  offer.Restart(again);
  for (int i = 0; i < received.unitslisting_size(); ++i) {
    UnitInAppPurchase& unit = offer.UnitsListing()[static_cast<size_t>(i)];
    unit.AddPurchases(received.unitslisting(i).purchasedamount() - unit.Stored().purchasedamount());
  }
  return true;
}

}  // namespace

StoreService::StoreService(MainConnection& connection, PlayerDataService& player, IAPService& purchases)
    : connection_(&connection), player_(&player), iapService_(&purchases), request_(connection) {
  request_.Answered.Subscribe<&StoreService::OnAnswered>(this);
  connection.Subscribe<&StoreService::OnCatalogue>(msgtypes::InAppPurchases, this);
  connection.Subscribe<&StoreService::OnUnitOffer>(msgtypes::UnitOffer, this);
}

void StoreService::DebugEndUnitOfferSoon() {
  if (!unitOffer_) return;
  unitOffer_->EndAt(Time().UtcNow() + std::chrono::seconds(5));
  UnitOfferUpdated.Raise();
}

void StoreService::Dispose() {
  request_.Answered.Clear();
  if (connection_) connection_->UnsubscribeAll(this);
}

bool StoreService::IsInitialized() const { return player_->IsInitialized(); }

// ---- The goods

void StoreService::OnCatalogue(const dtos::store::InAppPurchases& catalogue) {
  // Each login sends it again. If the stalls replaced their goods, a tap on one of them would be lost.
  if (google::protobuf::util::MessageDifferencer::Equals(*catalogue_, catalogue)) return;
  catalogue_ = std::make_shared<dtos::store::InAppPurchases>(catalogue);
  ProductListingUpdated.Raise();
}

void StoreService::OnUnitOffer(const Received<dtos::store::UnitOffer>& offer) {
  if (!unitOffer_ || !TryUpdate(*unitOffer_, offer)) {
    unitOffer_ = std::make_shared<game::UnitOffer>(offer);
    for (UnitInAppPurchase& unit : unitOffer_->UnitsListing()) {
      unit.PurchasedAmountChanged.Add<&Signal<>::Raise>(&PurchasedAmountChanged);
    }
  }
  UnitOfferUpdated.Raise();
}

List<Shared<dtos::store::KeyInAppPurchase>> StoreService::KeyProducts() const {
  auto products = *ShareEach(catalogue_, catalogue_->keysstorelisting());
  std::erase_if(products, [](const auto& product) { return !PlayerKeys::GetKey(product->id()); });  // can't be shown
  return MakeList(std::move(products));
}
List<Shared<dtos::store::HCInAppPurchase>> StoreService::HardCurrencyProducts() const {
  return ShareEach(catalogue_, catalogue_->hcstorelisting());
}
List<Shared<dtos::store::SCInAppPurchase>> StoreService::SoftCurrencyProducts() const {
  return ShareEach(catalogue_, catalogue_->scpackstorelisting());
}

List<Shared<UnitInAppPurchase>> StoreService::UnitProducts() const {
  std::vector<Shared<UnitInAppPurchase>> units;
  if (unitOffer_) {
    for (const UnitInAppPurchase& unit : unitOffer_->UnitsListing()) units.emplace_back(unitOffer_, &unit);
  }
  return MakeList(std::move(units));
}

// ---- Prices

int32_t StoreService::GetSoftCurrency() const { return player_->Data().GetWealth().Gold; }
int32_t StoreService::GetHardCurrency() const { return player_->Data().GetWealth().Gems; }

const core::UnitPurchaseCategory* StoreService::GetUnitPurchaseSettings(const UnitInAppPurchase& product) const {
  const Entity* unit = player_->Blueprints()->Get(product.Stored().id());
  return unit ? GetCategory(GetDocument<core::GameConfig>()->unitpurchases(), GetRarityType(unit)) : nullptr;
}

int32_t StoreService::GetRemainingProductAmount(const UnitInAppPurchase& product) const {
  const core::UnitPurchaseCategory* category = GetUnitPurchaseSettings(product);
  return category ? GetRemainingCopies(*category, product.Stored().purchasedamount()) : 0;
}

int32_t StoreService::GetUnitPrice(const UnitInAppPurchase& product, int32_t amount) const {
  const core::UnitPurchaseCategory* category = GetUnitPurchaseSettings(product);
  return category ? CalculateStorePrice(*category, amount, product.Stored().purchasedamount()).value_or(-1) : -1;
}

std::optional<int32_t> StoreService::GetHardCurrencyPriceForSoftCurrency(int32_t amount) const {
  return GetHardCurrencyPrice(catalogue_->scpackstorelisting(), amount);
}

bool StoreService::CanAffordSoftCurrencyAmount(int32_t amount) const {
  const std::optional<int32_t> price = GetHardCurrencyPriceForSoftCurrency(amount);
  return price && GetHardCurrency() >= *price;
}

Shared<dtos::store::HCInAppPurchase> StoreService::GetCheapestHardCurrencyPack(int32_t requiredAmount) const {
  return {catalogue_, GetCheapestPack(catalogue_->hcstorelisting(), requiredAmount)};
}

// ---- Purchases

void StoreService::PurchaseKey(const dtos::store::KeyInAppPurchase& product, PurchaseResultHandler done) {
  if (!CanAfford(product)) {
    Log::Error("[STORE] Unable to purchase key product with id '{}'. Costs {}, but player only has {}.", product.id(),
               product.hccost(), GetHardCurrency());
    return done(PurchaseResult::Failed);
  }
  dtos::store::Purchase purchase;
  purchase.set_id(product.id());
  purchase.set_expectedprice(product.hccost());
  PerformCustomPurchase(purchase, std::move(done));
}

void StoreService::PurchaseSoftCurrency(const dtos::store::SCInAppPurchase& product, PurchaseResultHandler done) {
  if (!CanAfford(product)) {
    Log::Error("[STORE] Unable to purchase soft currency product with id '{}'. Costs {}, but player only has {}.",
               product.id(), product.hccost(), GetHardCurrency());
    return done(PurchaseResult::Failed);
  }
  dtos::store::Purchase purchase;
  purchase.set_id(product.id());
  purchase.set_expectedprice(product.hccost());
  PerformCustomPurchase(purchase, std::move(done));
}

void StoreService::PurchaseSoftCurrencyAmount(int32_t amount, PurchaseResultHandler done) {
  const std::optional<int32_t> price = GetHardCurrencyPriceForSoftCurrency(amount);
  if (!CanAffordSoftCurrencyAmount(amount)) {
    Log::Error("[STORE] Unable to purchase soft currency amount '{}'. Costs {}, but player only has {}.", amount,
               price.value_or(-1), GetHardCurrency());
    return done(PurchaseResult::Failed);
  }
  dtos::store::Purchase purchase;
  purchase.set_id(CONVERSION_PRODUCT_ID);
  purchase.set_amount(amount);
  purchase.set_expectedprice(*price);
  PerformCustomPurchase(purchase, std::move(done));
}

void StoreService::PurchaseUnit(const UnitInAppPurchase& product, int32_t amount, PurchaseResultHandler done) {
  if (amount == 0) return done(PurchaseResult::Success);
  const std::string id = product.Stored().id();
  const int32_t remaining = GetRemainingProductAmount(product);
  if (amount < 0 || amount > remaining) {
    Log::Error("[STORE] Unable to purchase {} copies of unit product with id '{}'. {} copies available.", amount, id,
               remaining);
    return done(PurchaseResult::Failed);
  }
  const int32_t price = GetUnitPrice(product, amount);
  if (GetSoftCurrency() < price) {
    Log::Error("[STORE] Unable to purchase {} units with id '{}'. Costs {}, but player only has {}.", amount, id, price,
               GetSoftCurrency());
    return done(PurchaseResult::Failed);
  }
  dtos::store::Purchase purchase;
  purchase.set_id(id);
  purchase.set_amount(amount);
  purchase.set_expectedprice(price);
  // The server only sells at the price after `purchasedamount` copies, so the new number is known whatever a login says
  // meanwhile.
  const int32_t purchased = product.Stored().purchasedamount() + amount;
  PerformCustomPurchase(purchase, {this, [this, offer = unitOffer_, id, purchased, done](PurchaseResult result) {
                                     UnitInAppPurchase* unit = offer ? FindUnit(*offer, id) : nullptr;
                                     if (result == PurchaseResult::Success && unit) {
                                       unit->AddPurchases(purchased - unit->Stored().purchasedamount());
                                     }
                                     done(result);
                                   }});
}

void StoreService::PurchaseHardCurrency(const dtos::store::HCInAppPurchase& product, PurchaseResultHandler done) {
  if (!TryInitiatePurchase(std::move(done))) return;
  iapService_->Purchase(product.id(), {this, [this](PurchaseResult result) { CompleteCurrentPurchase(result); }});
}

bool StoreService::TryInitiatePurchase(PurchaseResultHandler done) {
  if (currentPurchase_) {
    Log::Error("[STORE] Unable to initiate a new purchase while another purchase is still being processed.");
    done(PurchaseResult::Failed);
    return false;
  }
  currentPurchase_ = std::move(done);
  return true;
}

void StoreService::PerformCustomPurchase(dtos::store::Purchase purchase, PurchaseResultHandler done) {
  if (!TryInitiatePurchase(std::move(done))) return;
  request_.Ask(msgtypes::Purchase, std::move(purchase), {msgtypes::WalletBalance, msgtypes::InAppPurchases});
}

void StoreService::OnAnswered() {
  // A refusal begins with the catalogue. The wallet may still follow, because a repeated request gets the whole state.
  const auto answers = request_.Answers<google::protobuf::Message>();
  const bool hasBought = !answers.empty() && dynamic_cast<const dtos::inventory::WalletBalance*>(answers.front());
  CompleteCurrentPurchase(hasBought ? PurchaseResult::Success : PurchaseResult::Failed);
}

/// The next purchase can begin in the callback.
void StoreService::CompleteCurrentPurchase(PurchaseResult result) {
  if (const auto done = std::exchange(currentPurchase_, std::nullopt)) (*done)(result);
}

}  // namespace game
