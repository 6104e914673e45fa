// The goods in the store, each a card that is a button. Its animator gets the bool "CanAfford".
#pragma once

#include "client/menus/keys/key_styles.h"
#include "client/menus/store/store_screen.h"
#include "client/menus/store/store_widgets.h"
#include "engine/animation/animator.h"
#include "engine/assets/codecs.h"
#include "engine/widgets/button.h"

namespace game {

class DynamicLocalize;
class Image;

/// A tap asks the store screen above it to sell the product.
template <class Product>
class BaseStoreItemDisplay : public BaseObjectDisplay<Shared<Product>> {
 protected:
  // A class that overrides these calls them too.
  void OnCreated() override {
    this->template GetComponent<Button>()->Clicked.Subscribe(this, [this] {
      if (const auto screen = this->template GetComponentInParents<StoreScreen>()) screen->Purchase(this->data_);
    });
  }
  void OnFrame() override { SetState("CanAfford", this->data_ && CanAfford()); }

  virtual bool CanAfford() const = 0;
  void SetState(std::string_view name, bool value) { this->template GetComponent<Animator>()->SetBool(name, value); }
};

/// It hands the key to all displays below it.
///
///     KeyStoreItemDisplay: {keyStyles: styles/keys.yaml, contextLabel: Origin, costLabel: Price/Amount}
class KeyStoreItemDisplay final : public BaseStoreItemDisplay<dtos::store::KeyInAppPurchase> {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnDataChanged() override;
  bool CanAfford() const override;

  Ref<KeyStyleLibrary> keyStyles_;
  Ref<DynamicLocalize> contextLabel_;
  Ref<Label> costLabel_;
};

/// A pack of gold or gems:
///
///     styles: styles/currency_packs.yaml
///     nameLabel: Name
///     icon: Picture
///     amountLabel: Amount
///     costLabel: Price/Amount
template <class Product>
class BaseCurrencyStoreItemDisplay : public BaseStoreItemDisplay<Product> {
 public:
  void Describe(Fields& fields) override;

 protected:
  void ShowPack(const std::string& name, int32_t amount);

  Ref<Label> costLabel_;

 private:
  Ref<CurrencyProductStyleLibrary> styles_;
  Ref<DynamicLocalize> nameLabel_;
  Ref<Image> icon_;
  Ref<Label> amountLabel_;
};

class SoftCurrencyStoreItemDisplay final : public BaseCurrencyStoreItemDisplay<dtos::store::SCInAppPurchase> {
  void OnDataChanged() override;
  bool CanAfford() const override;
};

/// Its animator also gets "Available", which is false on a device that sells nothing for money.
class HardCurrencyStoreItemDisplay final : public BaseCurrencyStoreItemDisplay<dtos::store::HCInAppPurchase> {
  void OnCreated() override;
  void OnDataChanged() override;
  void OnFrame() override;
  bool CanAfford() const override { return true; }
};

/// Its animator also gets "SoldOut" and "Available", which is false once the offer has ended or all copies are sold.
///
///     UnitStoreItemDisplay: {portrait: Card, priceLabel: Price/Amount}
class UnitStoreItemDisplay final : public BaseStoreItemDisplay<UnitInAppPurchase> {
 public:
  void Describe(Fields& fields) override;
  void SetAvailable(bool isAvailable) { isAvailable_ = isAvailable; }

 private:
  void OnCreated() override;
  void OnDataChanged() override;
  void OnFrame() override;
  bool CanAfford() const override;

  Ref<StoreUnitPortrait> portrait_;
  Ref<Label> priceLabel_;
  bool isAvailable_ = true;
};

/// Beside a UnitStoreItemCollectionDisplay: leaves out the units that are sold out.
///
///     InStockFilter: {}
class InStockFilter final : public SceneComponent, public IFilter<Shared<UnitInAppPurchase>> {
 public:
  bool IsValid(const Shared<UnitInAppPurchase>& unit) const override;
};

}  // namespace game
