#pragma once

#include <string>

#include "client/flow/screen_parts.h"
#include "client/toolkit/displays/collection_display.h"
#include "protocol/store.h"

namespace game {

class CountdownTimer;
class ScrollRectSmoothPositionSetter;

using KeyStoreItemCollectionDisplay = BaseObjectCollectionDisplay<Shared<dtos::store::KeyInAppPurchase>>;
using SoftCurrencyStoreItemCollectionDisplay = BaseObjectCollectionDisplay<Shared<dtos::store::SCInAppPurchase>>;
using UnitStoreItemCollectionDisplay = BaseObjectCollectionDisplay<Shared<UnitInAppPurchase>>;

/// After the packs comes a note, on a device that sells nothing for money.
///
///     HardCurrencyStoreItemCollectionDisplay: {elementTemplate: gems.yaml, notAvailableObject: Closed}
class HardCurrencyStoreItemCollectionDisplay final
    : public BaseObjectCollectionDisplay<Shared<dtos::store::HCInAppPurchase>> {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnCreated() override;
  void OnRebuilt() override { ShowAvailability(); }
  void ShowAvailability();

  Ref<SceneObject> notAvailableObject_;
};

/// The units on offer, and the time that is left for them.
///
///     UnitOfferDisplay: {timer: Countdown, units: Goods}
class UnitOfferDisplay final : public BaseObjectDisplay<Shared<UnitOffer>> {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnCreated() override;
  void OnDataChanged() override;
  void ShowTimeLeft();
  void ShowExpiry();

  Ref<CountdownTimer> timer_;
  Ref<UnitStoreItemCollectionDisplay> units_;
};

/// Lists what the store sells, and leads to the popup that sells it. Any input can name the section to scroll to, as
/// "StoreCategory". menus/store/store.yaml shows its fields.
class StoreScreen final : public SceneComponent, public IEventSender, public IInputReceiver {
 public:
  static constexpr char UNIT_BUY_EVENT[] = "BuyUnit";
  static constexpr char KEY_BUY_EVENT[] = "BuyKey";
  static constexpr char SOFTCURRENCY_BUY_EVENT[] = "BuySoftCurrency";
  static constexpr char HARDCURRENCY_BUY_EVENT[] = "BuyHardCurrency";
  /// Comes with "BuyKey", beside the key.
  static constexpr DataKey<int32_t> KEY_COST_PARAMETER{"hcCost"};

  void Describe(Fields& fields) override;
  void ReceiveInput(const std::string& inputEvent, const EventData& eventData) override;

  void Purchase(const Shared<UnitInAppPurchase>& product);
  void Purchase(const Shared<dtos::store::KeyInAppPurchase>& product);
  void Purchase(const Shared<dtos::store::SCInAppPurchase>& product);
  void Purchase(const Shared<dtos::store::HCInAppPurchase>& product);

 private:
  void OnStart() override;
  void UpdateStandardProducts();
  void UpdateUnitOffer();
  void ShowSections();
  Routine ScrollTo(Ref<SceneObject> section);

  Ref<ScrollRectSmoothPositionSetter> scrollRectPosition_;
  Ref<SceneObject> unitSectionRoot_;
  Ref<SceneObject> keySectionRoot_;
  Ref<SceneObject> softCurrencySectionRoot_;
  Ref<SceneObject> hardCurrencySectionRoot_;
  Ref<SceneObject> emptyNotice_;  // while there is no section

  Ref<UnitOfferDisplay> unitOfferDisplay_;
  Ref<KeyStoreItemCollectionDisplay> keyCollectionDisplay_;
  Ref<SoftCurrencyStoreItemCollectionDisplay> softCurrencyCollectionDisplay_;
  Ref<HardCurrencyStoreItemCollectionDisplay> hardCurrencyCollectionDisplay_;
  RoutineHandle scrolling_;
};

}  // namespace game
