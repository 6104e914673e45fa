#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "client/connection/server_request.h"
#include "client/player/store/purchase_result.h"
#include "client/toolkit/displays/collection_display.h"
#include "engine/app/services.h"
#include "master_data/store_prices.h"
#include "protocol/store.h"

namespace game {

class IAPService;
class PlayerDataService;

/// What the store sells, at which price, and the player's purchases. The server decides about each, and its new wallet
/// says that something was bought.
///
/// One purchase is under way at a time. It outlives the screen that began it.
class StoreService final : public Object, public IInitializationService, public IDisposable {
 public:
  StoreService(MainConnection& connection, PlayerDataService& player, IAPService& purchases);

  bool IsInitialized() const override;

  // ---- The goods. The lists are empty, and the offer is null, until the server has sent them.

  List<Shared<dtos::store::KeyInAppPurchase>> KeyProducts() const;
  List<Shared<dtos::store::HCInAppPurchase>> HardCurrencyProducts() const;
  List<Shared<dtos::store::SCInAppPurchase>> SoftCurrencyProducts() const;
  Signal<> ProductListingUpdated;

  /// The units of the offer. They stay the same objects until the next offer, and only the purchases change.
  List<Shared<UnitInAppPurchase>> UnitProducts() const;
  Shared<game::UnitOffer> UnitOffer() const { return unitOffer_; }
  Signal<> UnitOfferUpdated;
  /// For testers: lets the offer end here in five seconds. The server doesn't hear of it.
  void DebugEndUnitOfferSoon();
  Signal<> PurchasedAmountChanged;

  // ---- Prices

  int32_t GetSoftCurrency() const;
  int32_t GetHardCurrency() const;

  int32_t GetRemainingProductAmount(const UnitInAppPurchase& product) const;
  /// Of the next copies. -1 for a unit that isn't for sale.
  int32_t GetUnitPrice(const UnitInAppPurchase& product, int32_t amount) const;
  /// None if it can't be bought.
  std::optional<int32_t> GetHardCurrencyPriceForSoftCurrency(int32_t amount) const;
  /// The pack to offer to a player who lacks that much. Null if there are none.
  Shared<dtos::store::HCInAppPurchase> GetCheapestHardCurrencyPack(int32_t requiredAmount) const;

  bool CanAfford(const dtos::store::KeyInAppPurchase& product) const { return GetHardCurrency() >= product.hccost(); }
  bool CanAfford(const dtos::store::SCInAppPurchase& product) const { return GetHardCurrency() >= product.hccost(); }
  bool CanAfford(const UnitInAppPurchase& product, int32_t amount) const {
    return GetSoftCurrency() >= GetUnitPrice(product, amount);
  }
  bool CanAffordSoftCurrencyAmount(int32_t amount) const;

  // ---- Purchases

  /// The key's contents come with the next `GachaReward`. The screen that shows them at once buys with
  /// `PlayerKeys::KeyOpening` instead.
  void PurchaseKey(const dtos::store::KeyInAppPurchase& product, PurchaseResultHandler done);
  void PurchaseSoftCurrency(const dtos::store::SCInAppPurchase& product, PurchaseResultHandler done);
  void PurchaseSoftCurrencyAmount(int32_t amount, PurchaseResultHandler done);
  void PurchaseUnit(const UnitInAppPurchase& product, int32_t amount, PurchaseResultHandler done);
  void PurchaseHardCurrency(const dtos::store::HCInAppPurchase& product, PurchaseResultHandler done);

  void Dispose() override;

 private:
  void OnCatalogue(const dtos::store::InAppPurchases& catalogue);
  void OnUnitOffer(const Received<dtos::store::UnitOffer>& offer);

  const core::UnitPurchaseCategory* GetUnitPurchaseSettings(const UnitInAppPurchase& product) const;
  bool TryInitiatePurchase(PurchaseResultHandler done);
  void PerformCustomPurchase(dtos::store::Purchase purchase, PurchaseResultHandler done);
  void OnAnswered();
  void CompleteCurrentPurchase(PurchaseResult result);

  Ref<MainConnection> connection_;
  Ref<PlayerDataService> player_;
  Ref<IAPService> iapService_;
  Shared<dtos::store::InAppPurchases> catalogue_ = std::make_shared<dtos::store::InAppPurchases>();
  std::shared_ptr<game::UnitOffer> unitOffer_;
  std::optional<PurchaseResultHandler> currentPurchase_;
  ServerRequest request_;
};

}  // namespace game
