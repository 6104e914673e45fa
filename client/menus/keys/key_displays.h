// Displays of one fact about a key. A `CompoundGachaKeyDisplay` hands a key to all that are below it.
//
// Those that have nothing to show hide their object.
#pragma once

#include <set>
#include <string>
#include <vector>

#include "client/menus/keys/key_styles.h"
#include "client/toolkit/displays/collection_display.h"
#include "client/toolkit/displays/compound_display.h"
#include "client/toolkit/displays/style_libraries.h"

namespace game {

class DynamicLocalize;
class Image;
class Label;
class Tooltip;

using CompoundGachaKeyDisplay = CompoundObjectDisplay<Shared<core::GachaKey>>;
using GachaKeyCollectionDisplay = BaseObjectCollectionDisplay<Shared<core::GachaKey>>;

///     KeyIconDisplay: {styles: styles/keys.yaml}    # keyIcon, by default the Image beside it
class KeyIconDisplay final : public BaseObjectDisplay<Shared<core::GachaKey>> {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnDataChanged() override;

  Ref<KeyStyleLibrary> styles_;
  Ref<Image> keyIcon_;
};

/// The name of the key's type.
///
///     KeyNameDisplay: {}    # keyName, by default the DynamicLocalize beside it
class KeyNameDisplay final : public BaseObjectDisplay<Shared<core::GachaKey>> {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnDataChanged() override;

  Ref<DynamicLocalize> keyName_;
};

///     valueText: Amount    # a Label
class BaseKeyNumberDisplay : public BaseObjectDisplay<Shared<core::GachaKey>> {
 public:
  void Describe(Fields& fields) override;

 protected:
  struct Range {
    int32_t Minimum = 0, Maximum = 0;
  };

 private:
  /// Of a key that holds none of it, the object is hidden.
  virtual Range GetRange(const core::GachaKey& key) const = 0;
  void OnDataChanged() override;

  Ref<Label> valueText_;
};

/// "100-250", or a single number if the key always holds as much.
class KeySoftCurrencyDisplay final : public BaseKeyNumberDisplay {
  Range GetRange(const core::GachaKey& key) const override;
};

class KeyHardCurrencyDisplay final : public BaseKeyNumberDisplay {
  Range GetRange(const core::GachaKey& key) const override;
};

class KeyTotalUnitsDisplay final : public BaseKeyNumberDisplay {
  Range GetRange(const core::GachaKey& key) const override;
};

///     KeyCatalystChanceDisplay: {valueLabel: Chance}    # a DynamicLocalize
class KeyCatalystChanceDisplay final : public BaseObjectDisplay<Shared<core::GachaKey>> {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnDataChanged() override;

  Ref<DynamicLocalize> valueLabel_;
};

/// The houses whose units the key can hold.
///
///     KeyHousesDisplay:
///       houseStyles: styles/houses.yaml
///       housesContainer: Houses
///       houseIconTemplate: house.yaml         # an Image, and perhaps ApplyHouseColorToGradient and a Tooltip
///       orIndicatorTemplate: or.yaml          # between houses of which the key holds only one group
///       showTooltips: true
///       hideIfEmpty: false
class KeyHousesDisplay final : public BaseObjectDisplay<Shared<core::GachaKey>> {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnCreated() override;
  void OnDataChanged() override;
  void AddHouses(const std::set<core::House>& houses);

  Ref<HouseStyleLibrary> houseStyles_;
  Ref<SceneObject> housesContainer_;
  Ref<SceneObject> houseIconTemplate_;
  Ref<SceneObject> orIndicatorTemplate_;
  bool hideIfEmpty_ = true;
  bool showTooltips_ = false;
};

/// Adds the icon of a house to the container.
Ref<SceneObject> AddHouseIcon(const SceneObject& iconTemplate, SceneObject& container, const HouseStyle& style);

/// How many units of a rarity a key holds at least. Each part is optional.
///
///     KeyCraftingUnitRewardPromise: {AmountText: Amount, RarityLabel: Name, RarityIcon: Icon, Tooltip: Help}
class KeyCraftingUnitRewardPromise final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;
  void Show(const core::UnitRarityCount& units, const RarityStyle& style);

 private:
  Ref<Label> amountText_;
  Ref<DynamicLocalize> rarityLabel_;
  Ref<Image> rarityIcon_;
  Ref<Tooltip> tooltip_;
};

/// One promise for each rarity, with the most common one first.
///
///     KeyRaritiesDisplay:
///       rarityStyles: styles/rarities.yaml
///       displayedRarities: [Rare, Epic]             # by default Legendary as well
///       unitPromisesElementContainer: Rarities
///       unitRewardPromiseTemplate: promise.yaml
///       hideIfEmpty: false
class KeyRaritiesDisplay final : public BaseObjectDisplay<Shared<core::GachaKey>> {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnDataChanged() override;

  Ref<RarityStyleLibrary> rarityStyles_;
  std::vector<core::RarityType> displayedRarities_{core::Rare, core::Epic, core::Legendary};
  Ref<SceneObject> unitPromisesElementContainer_;
  Ref<KeyCraftingUnitRewardPromise> unitRewardPromiseTemplate_;
  bool hideIfEmpty_ = true;
};

}  // namespace game
