#include "client/menus/keys/key_displays.h"

#include <algorithm>

#include "client/content/documents.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "client/toolkit/text/number_text.h"
#include "client/toolkit/text/string_extensions.h"
#include "client/toolkit/tooltips/tooltip.h"
#include "client/units/house_displays.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/image.h"
#include "engine/scene/hierarchy.h"
#include "engine/text/label.h"
#include "master_data/key_contents.h"
#include "protocol/wealth.h"

namespace game {

// ---- What it looks like

void KeyIconDisplay::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("styles", styles_);
  fields.Add("keyIcon", keyIcon_);
}

void KeyIconDisplay::OnDataChanged() {
  if (!keyIcon_) keyIcon_ = GetComponent<Image>();
  const Ref<Sprite> icon = data_ ? styles_->GetIcon(data_->type()) : nullptr;
  keyIcon_->SetSprite(icon);
  keyIcon_->SetEnabled(static_cast<bool>(icon));
}

void KeyNameDisplay::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("keyName", keyName_);
}

void KeyNameDisplay::OnDataChanged() {
  if (!keyName_) keyName_ = GetComponent<DynamicLocalize>();
  keyName_->Owner().SetActive(data_ != nullptr);
  if (data_) keyName_->SetTerm(KeyStyle::GetName(data_->type()).Key);
}

// ---- What it holds

void BaseKeyNumberDisplay::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("valueText", valueText_);
}

void BaseKeyNumberDisplay::OnDataChanged() {
  const Range range = data_ ? GetRange(*data_) : Range();
  Root().SetActive(range.Maximum > 0);
  if (range.Minimum == range.Maximum) {
    ShowNumber(*valueText_, range.Maximum);
  } else {
    ShowNumbers(*valueText_, "{}–{}", {range.Minimum, range.Maximum});
  }
}

BaseKeyNumberDisplay::Range KeySoftCurrencyDisplay::GetRange(const core::GachaKey& key) const {
  return {GetWealthRange(key).Least.Gold, GetWealthRange(key).Most.Gold};
}

BaseKeyNumberDisplay::Range KeyHardCurrencyDisplay::GetRange(const core::GachaKey& key) const {
  return {GetWealthRange(key).Least.Gems, GetWealthRange(key).Most.Gems};
}

BaseKeyNumberDisplay::Range KeyTotalUnitsDisplay::GetRange(const core::GachaKey& key) const {
  return {key.totalunitinstances(), key.totalunitinstances()};
}

void KeyCatalystChanceDisplay::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("valueLabel", valueLabel_);
}

void KeyCatalystChanceDisplay::OnDataChanged() {
  const auto chance = data_ ? data_->catalystchance() : core::GachaKey::None;
  Root().SetActive(chance != core::GachaKey::None);
  if (chance == core::GachaKey::None) return;
  valueLabel_->SetTerm("keyreward_catalyst_chance_" + ToLowerCase(core::GachaKey::CatalystChance_Name(chance)));
}

// ---- Houses

void KeyHousesDisplay::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("houseStyles", houseStyles_);
  fields.Add("housesContainer", housesContainer_);
  fields.Add("houseIconTemplate", houseIconTemplate_);
  fields.Add("orIndicatorTemplate", orIndicatorTemplate_);
  fields.Add("hideIfEmpty", hideIfEmpty_);
  fields.Add("showTooltips", showTooltips_);
}

void KeyHousesDisplay::OnCreated() {
  if (!data_) DestroyChildrenImmediate(*housesContainer_);
}

void KeyHousesDisplay::OnDataChanged() {
  DestroyChildrenImmediate(*housesContainer_);
  if (data_) {
    for (const KeyUnits& units :
         GetKeyUnits(*data_, *GetDocument<core::CampaignLibrary>(), *GetDocument<EntityLibrary>())) {
      if (!housesContainer_->Children().empty()) Instantiate(*orIndicatorTemplate_, housesContainer_.Get());
      AddHouses(units.Houses);
    }
  }
  Root().SetActive(!hideIfEmpty_ || !housesContainer_->Children().empty());
}

void KeyHousesDisplay::AddHouses(const std::set<core::House>& houses) {
  for (const core::House house : houses) {
    const HouseStyle* style = houseStyles_->GetEntry(house);
    if (!style) continue;  // units without a house have no icon
    const Ref<SceneObject> icon = AddHouseIcon(*houseIconTemplate_, *housesContainer_, *style);
    const Ref<Tooltip> tooltip = icon->GetComponentInChildren<Tooltip>();
    if (!tooltip) continue;
    tooltip->InputBlocked = !showTooltips_;
    tooltip->SetRaycastTarget(showTooltips_);
    tooltip->ContentData()->TooltipTextTerm = {"keyreward_fromhouses_tooltip"};
    tooltip->ContentData()->TextVariables = {{"ARG0", style->HouseNameTerm.Key, true}};
  }
}

Ref<SceneObject> AddHouseIcon(const SceneObject& iconTemplate, SceneObject& container, const HouseStyle& style) {
  const Ref<SceneObject> icon = Instantiate(iconTemplate, &container);
  icon->GetComponentInChildren<Image>()->SetSprite(style.Icon);
  if (const auto colors = icon->GetComponentInChildren<ApplyHouseColorToGradient>()) colors->ApplyStyle(style);
  return icon;
}

// ---- Rarities

void KeyCraftingUnitRewardPromise::Describe(Fields& fields) {
  fields.Add("AmountText", amountText_);
  fields.Add("RarityLabel", rarityLabel_);
  fields.Add("RarityIcon", rarityIcon_);
  fields.Add("Tooltip", tooltip_);
}

void KeyCraftingUnitRewardPromise::Show(const core::UnitRarityCount& units, const RarityStyle& style) {
  if (amountText_) ShowNumber(*amountText_, units.mininstancecount());
  if (rarityLabel_) {
    rarityLabel_->SetTerm(style.Name().Key);
    rarityLabel_->Target().SetColor(style.Color);
  }
  if (rarityIcon_) rarityIcon_->SetSprite(style.Icon);
  if (tooltip_) {
    tooltip_->ContentData()->TooltipTextTerm = {"keyreward_atleast_tooltip"};
    tooltip_->ContentData()->TextVariables = {{"ARG0", units.mininstancecount()}, {"ARG1", style.Name().Key, true}};
  }
}

void KeyRaritiesDisplay::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("rarityStyles", rarityStyles_);
  fields.Add("displayedRarities", displayedRarities_);
  fields.Add("unitPromisesElementContainer", unitPromisesElementContainer_);
  fields.Add("unitRewardPromiseTemplate", unitRewardPromiseTemplate_);
  fields.Add("hideIfEmpty", hideIfEmpty_);
}

void KeyRaritiesDisplay::OnDataChanged() {
  DestroyChildrenImmediate(*unitPromisesElementContainer_);
  std::vector<core::UnitRarityCount> promises;
  if (data_) {
    std::ranges::copy_if(data_->unitrewards(), std::back_inserter(promises), [this](const auto& units) {
      return std::ranges::find(displayedRarities_, units.rarity()) != displayedRarities_.end();
    });
  }
  std::ranges::stable_sort(promises, {}, &core::UnitRarityCount::rarity);
  Root().SetActive(!hideIfEmpty_ || !promises.empty());
  for (const core::UnitRarityCount& units : promises) {
    Instantiate(*unitRewardPromiseTemplate_, unitPromisesElementContainer_.Get())
        ->Show(units, *rarityStyles_->GetEntry(units.rarity()));
  }
}

}  // namespace game
