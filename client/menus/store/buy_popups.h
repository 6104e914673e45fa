// The popups that sell one thing each. The event that opens one carries the "Product". The popup ends with "Purchased",
// "Failed" or "Close", which carry the "PurchaseResult". Any screen can push its layer, and go on when that closes.
//
// Who can't pay for a product is first sold the currency that is missing, by the next popup. Then the purchase goes on
// by itself.
#pragma once

#include <optional>
#include <string>

#include "client/flow/screen_parts.h"
#include "client/menus/store/store_widgets.h"
#include "client/player/store/purchase_result.h"
#include "client/toolkit/object_display.h"
#include "engine/assets/codecs.h"

namespace game {

class CountdownTimer;
class DynamicLocalize;
class Image;

/// `Product` is shared data, or an amount.
///
///     inputBlocker: Busy          # covers the popup while the purchase is under way
///     purchased: [Coins.Play]
template <class Product>
class BaseBuyPopup : public BaseObjectDisplay<Product>,
                     public IEventSender,
                     public IDataInteractor,
                     public IInputReceiver {
 public:
  static constexpr DataKey<Product> PRODUCT_PARAMETER{"Product"};
  static constexpr char CONTINUE_PURCHASE_INPUT[] = "Continue";  // with the "PurchaseResult" of the missing currency
  static constexpr char LEAVE_INPUT[] = "Leave";

  static constexpr char PURCHASE_SUCCEEDED_OUTPUT[] = "Purchased";
  static constexpr char PURCHASE_FAILED_OUTPUT[] = "Failed";
  static constexpr char PURCHASE_CANCELED_OUTPUT[] = "Close";
  static constexpr char PURCHASE_TRADEIN_PRODUCT_OUTPUT[] = "BuyTradeInProduct";

  void Describe(Fields& fields) override;
  void RegisterDataChannel(std::shared_ptr<DataChannel> dataChannel) override { InitializeData(*dataChannel); }
  void ReceiveInput(const std::string& inputEvent, const EventData& eventData) override;

  void InitiatePurchase();

 protected:
  virtual void InitializeData(const DataChannel& data) {
    if (data.Has(PRODUCT_PARAMETER.ID)) this->SetData(data.Get(PRODUCT_PARAMETER));
  }
  virtual bool CanAfford() const { return true; }
  /// What the player needs first, under the id of `PRODUCT_PARAMETER`.
  virtual std::optional<DataChannelEntry> GetTradeInProduct() const { return std::nullopt; }
  virtual void PerformTransaction(PurchaseResultHandler done) = 0;
  virtual void OnTransactionEnded(PurchaseResult result) { EndPurchase(result); }

  bool IsInputEnabled() const { return !inputBlocker_->IsActiveSelf(); }
  void EndPurchase(PurchaseResult result);

 private:
  void ContinuePurchase(PurchaseResult result);
  void Pay();

  Ref<SceneObject> inputBlocker_;
  WiredEvent<> purchased_;
};

/// The platform asks the player, so this starts at once.
class BuyHardCurrencyPopup final : public BaseBuyPopup<Shared<dtos::store::HCInAppPurchase>> {
  void OnStart() override { InitiatePurchase(); }
  void OnDataChanged() override {}
  void PerformTransaction(PurchaseResultHandler done) override;
};

/// A pack of gold. menus/store/buy_gold.yaml shows its fields.
class BuySoftCurrencyPopup final : public BaseBuyPopup<Shared<dtos::store::SCInAppPurchase>> {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnDataChanged() override;
  bool CanAfford() const override;
  std::optional<DataChannelEntry> GetTradeInProduct() const override;
  void PerformTransaction(PurchaseResultHandler done) override;

  Ref<CurrencyProductStyleLibrary> styles_;
  Ref<DynamicLocalize> nameLabel_;
  Ref<Label> amountLabel_;
  Ref<Image> icon_;
  Ref<PurchaseButton> button_;
};

/// The gold that the player lacks for something else. menus/store/missing_gold.yaml shows its fields.
class InsufficientSoftCurrencyPopup final : public BaseBuyPopup<int32_t> {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnDataChanged() override;
  bool CanAfford() const override;
  std::optional<DataChannelEntry> GetTradeInProduct() const override;
  void PerformTransaction(PurchaseResultHandler done) override;

  Ref<Label> requiredSoftCurrencyLabel_;
  Ref<PurchaseButton> purchaseButton_;
};

/// The pack of gems that covers what the player lacks for something else. menus/store/missing_gems.yaml shows its
/// fields.
class InsufficientHardCurrencyPopup final : public BaseBuyPopup<Shared<dtos::store::HCInAppPurchase>> {
 public:
  static constexpr char STORE_OUTPUT[] = "Store";

  void Describe(Fields& fields) override;
  void OpenStore();

 private:
  void OnCreated() override;
  void OnDataChanged() override;
  void PerformTransaction(PurchaseResultHandler done) override;

  Ref<CurrencyProductStyleLibrary> styles_;
  Ref<DynamicLocalize> productTitleDisplay_;
  Ref<Label> productAmountDisplay_;
  Ref<Image> productIconDisplay_;
  Ref<Label> priceLabel_;
  Ref<SceneObject> buySection_;
  Ref<SceneObject> notAvailableSection_;
};

/// Copies of a unit on offer: one, or all that are left. It stays open for more, until the player leaves or the offer
/// ends. menus/store/buy_unit.yaml shows its fields.
class BuyUnitPopup final : public BaseBuyPopup<Shared<UnitInAppPurchase>>, public IUpdatable {
 public:
  static constexpr DataKey<UtcTime> END_TIME_PARAMETER{"END_TIME"};

  void Describe(Fields& fields) override;
  void FlowUpdate(bool active) override;
  void BuyOne() { Buy(1); }
  void BuyAll();

 private:
  /// So many copies, and what they cost together.
  struct BuyUnitDisplay {
    void Describe(Fields& fields);
    void Draw(const Shared<UnitInAppPurchase>& product, int32_t copies);

    Ref<SceneObject> Root;
    Ref<StoreUnitPortrait> Portrait;
    Ref<SceneObject> AmountRoot;  // hidden when the unit is sold out
    Ref<Label> AmountNumber;
    Ref<PurchaseButton> PurchaseSettings;
  };

  void OnCreated() override;
  void OnDataChanged() override;
  void InitializeData(const DataChannel& data) override;
  bool CanAfford() const override;
  std::optional<DataChannelEntry> GetTradeInProduct() const override;
  void PerformTransaction(PurchaseResultHandler done) override;
  void OnTransactionEnded(PurchaseResult result) override;
  void Buy(int32_t amount);

  Ref<DynamicLocalize> nameLabel_;
  Ref<CountdownTimer> offerTimer_;
  Ref<SceneObject> soldOutHeader_;
  Ref<SceneObject> unitsRemainingHeader_;
  Ref<DynamicLocalize> numberRemainingText_;
  Ref<SceneObject> risingPriceHint_;
  BuyUnitDisplay singleUnitDisplay_;
  BuyUnitDisplay multiUnitDisplay_;
  int32_t purchaseAmount_ = 1;
};

}  // namespace game
