/*
 * Maps the style entries to their asset fields and answers lookups on them. Each entry describes
 * the base's fields first and then its own. The house lookups choose a colour pair or an icon by
 * kind, while names go through translation terms, so that the text depends on the current
 * language.
 */
#include "client/toolkit/displays/style_libraries.h"

#include <fmt/format.h>

#include "client/toolkit/text/string_extensions.h"
#include "engine/app/app.h"

namespace game {

void HouseStyle::Gradient::Describe(Fields& fields) {
  fields.Add("primaryColor", PrimaryColor);
  fields.Add("secondaryColor", SecondaryColor);
}

void HouseStyle::Describe(Fields& fields) {
  LibraryEntry::Describe(fields);
  fields.Add("icon", Icon);
  fields.Add("blockedIcon", BlockedIcon);
  fields.Add("glowIcon", GlowIcon);
  fields.Add("largeIcon", LargeIcon);
  fields.Add("houseColors", HouseColors);
  fields.Add("unitColors", UnitColors);
  fields.Add("frameColors", FrameColors);
  fields.Add("houseNameTerm", HouseNameTerm);
  fields.Add("isPvpHouse", IsPvpHouse);
}

const HouseStyle::Gradient& HouseStyle::GetGradient(GradientType type) const {
  // HouseTitle has no test of its own and falls through to HouseColors.
  if (type == GradientType::UnitTitle) return UnitColors;
  return type == GradientType::UnitFrame ? FrameColors : HouseColors;
}

const Ref<Sprite>& HouseStyle::GetIcon(IconType type) const {
  if (type == IconType::Blocked) return BlockedIcon;
  if (type == IconType::Glow) return GlowIcon;
  // Normal, like a value outside the enum, ends at Icon.
  return type == IconType::Large ? LargeIcon : Icon;
}

Markup HouseStyle::GetColoredHouseName() const {
  // Without a translation the name is empty, and the markup has colour tags with nothing between
  // them.
  const std::string name = App::Current().GetTranslations().Translate(HouseNameTerm.Key).value_or("");
  return {fmt::format("<color={}>{}</color>", ToRGBHex(HouseColors.PrimaryColor), name)};
}

std::vector<core::House> HouseStyleLibrary::GetHouses(bool pvpHouses) const {
  std::vector<core::House> houses;
  for (const HouseStyle& style : *this) {
    // The flag must match exactly: false gives only the houses that aren't PvP, not all of them.
    // The result keeps the library's order.
    if (style.IsPvpHouse == pvpHouses) houses.push_back(style.Id);
  }
  return houses;
}

void RarityStyle::Describe(Fields& fields) {
  LibraryEntry::Describe(fields);
  fields.Add("icon", Icon);
  fields.Add("color", Color);
}

// The key is built from the enum value's name in the schema, so renaming that value also changes
// the key that the translations must contain.
Term RarityStyle::Name() const { return {"rarity_" + ToLowerCase(core::RarityType_Name(Id))}; }

void RankStyle::Describe(Fields& fields) {
  LibraryEntry::Describe(fields);
  fields.Add("icon", Icon);
  fields.Add("name", Name);
  fields.Add("level", Level);
}

void UnitCategoryStyle::Describe(Fields& fields) {
  LibraryEntry::Describe(fields);
  fields.Add("icon", Icon);
}

}  // namespace game
