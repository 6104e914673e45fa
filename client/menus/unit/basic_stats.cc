/*
 * Shows a unit's rarity and its house as an icon and a coloured name. Both displays look up a
 * style for the value in their component, hand it to one shared helper, and report whether there
 * was anything to show.
 */
#include "client/menus/unit/basic_stats.h"

#include "client/toolkit/text/dynamic_localize.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/image.h"
#include "engine/text/label.h"

namespace game {
namespace {

// The colour goes to the text only; the icon keeps its own.
void ShowBasicStat(const Ref<Sprite>& icon, const Term& name, Color color, Image& image, DynamicLocalize& text) {
  image.SetSprite(icon);
  text.SetTerm(name.Key);
  text.Target().SetColor(color);
}

}  // namespace

void BasicStatsRarityDisplay::Describe(Fields& fields) {
  BaseUnitComponentDisplay::Describe(fields);
  fields.Add("styles", styles_);
  fields.Add("iconImage", iconImage_);
  fields.Add("valueText", valueText_);
}

// NoRarity is never looked up. Without a style the icon and text stay untouched and the result is
// false.
bool BasicStatsRarityDisplay::TryDisplayData(const RarityComponent& component) {
  const RarityStyle* style = component.Rarity() == core::NoRarity ? nullptr : styles_->GetEntry(component.Rarity());
  if (style) ShowBasicStat(style->Icon, style->Name(), style->Color, *iconImage_, *valueText_);
  return style != nullptr;
}

void BasicStatsHouseDisplay::Describe(Fields& fields) {
  BaseUnitComponentDisplay::Describe(fields);
  fields.Add("styles", styles_);
  fields.Add("iconImage", iconImage_);
  fields.Add("valueText", valueText_);
}

bool BasicStatsHouseDisplay::TryDisplayData(const HouseMemberComponent& component) {
  const HouseStyle* style = component.House() == core::NoHouse ? nullptr : styles_->GetEntry(component.House());
  if (style) {
    // A house has no single colour here, so the name takes the primary one of its title gradient.
    const Color color = style->GetGradient(HouseStyle::GradientType::HouseTitle).PrimaryColor;
    ShowBasicStat(style->Icon, style->HouseNameTerm, color, *iconImage_, *valueText_);
  }
  return style != nullptr;
}

}  // namespace game
