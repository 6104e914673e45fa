// Small pieces of the store's screens and popups.
#pragma once

#include <string>

#include "client/flow/screen_parts.h"
#include "client/menus/widgets/price_display.h"
#include "client/toolkit/buttons/button_facade.h"
#include "client/toolkit/displays/library_asset.h"
#include "client/toolkit/object_display.h"
#include "engine/canvas/sprite.h"
#include "protocol/store.h"

namespace game {

class Label;

/// The sections of the store. An event that leads there can name one.
enum class StoreCategory { Units, Keys, SoftCurrency, HardCurrency };
constexpr const char* EnumNames(StoreCategory) { return "Units Keys SoftCurrency HardCurrency"; }

inline constexpr DataKey<StoreCategory> STORE_CATEGORY_PARAMETER{"StoreCategory"};

/// How a pack of gold or gems looks. The library is styles/currency_packs.yaml.
struct CurrencyProductStyle : LibraryEntry<std::string> {
  void Describe(Fields& fields);

  Ref<Sprite> Icon;
};

class CurrencyProductStyleLibrary final : public LibraryAsset<CurrencyProductStyle> {};

/// Opens the store at one of its sections.
///
///     OpenStoreButton: {category: HardCurrency}
class OpenStoreButton final : public ButtonFacade, public IEventSender {
 public:
  static constexpr char OUTPUT[] = "Store";

  void Describe(Fields& fields) override;

 protected:
  void OnButtonClick() override;

 private:
  StoreCategory category_ = StoreCategory::Units;
};

/// Shows on a button what it costs. The button's animator gets these bools: for soft currency "LeftContentVisible" and
/// whether the player has enough, "LeftContentActive", for hard currency the same two with "Right", and "IsReady".
///
///     PurchaseButton: {leftLabel: Gold, rightLabel: Gems}
class PurchaseButton final : public BaseObjectDisplay<Price> {
 public:
  void Describe(Fields& fields) override;

  void SetInteractable(bool isInteractable);

 private:
  void OnCreated() override;
  void OnDataChanged() override;
  void ShowAffordability();

  Ref<Label> leftLabel_;
  Ref<Label> rightLabel_;
};

/// The card of a unit on offer, with the copies that the player has. It hands the unit to all displays below it.
///
///     StoreUnitPortrait: {soldOutLabel: SoldOut}      # optional
class StoreUnitPortrait final : public BaseObjectDisplay<Shared<UnitInAppPurchase>> {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnCreated() override;
  void OnDataChanged() override;
  void ShowSoldOut();

  Ref<SceneObject> soldOutLabel_;
};

}  // namespace game
