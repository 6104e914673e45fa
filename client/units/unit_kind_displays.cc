/*
 * Turns an entity's kind, category, rarity and rank into an event, a text term or an icon. For the
 * icons, a style library is asked for the matching entry, and ShowIconOf puts its icon into the
 * Image. The category displays share a base that finds the category and sets whether the root
 * object is active.
 */
#include "client/units/unit_kind_displays.h"

#include "client/player/units/unit_lookups.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "client/toolkit/text/string_extensions.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/image.h"
#include "protocol/armies.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/units/deployment_components.h"

namespace game {

namespace {

// Takes any style that has an Icon. Without a style or an icon the image is disabled, so that no
// blank area is drawn.
template <class Style>
void ShowIconOf(const Style* style, Image& image) {
  image.SetSprite(style ? style->Icon : nullptr);
  image.SetEnabled(static_cast<bool>(image.GetSprite()));
}

}  // namespace

void BaseEntityTypeDisplay::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("shouldBeCorrectType", shouldBeCorrectType_);
  fields.Add("typeMatched", TypeMatched);
}

void BaseEntityTypeDisplay::OnDataChanged() {
  // Nothing is raised when the answer differs, so the wired actions are not undone by a later
  // entity.
  if (IsCorrectType() == shouldBeCorrectType_) TypeMatched.Raise();
}

bool ChosenEntityTypeDisplay::IsCorrectType() const { return data_ && IsHero(data_.get()); }

void BaseUnitCategoryDisplay::OnDataChanged() {
  const auto category = data_ ? GetUnitCategory(data_.get()) : ::dtos::inventory::NONE;
  // TryDisplayCategory is called only for a real category, so the derived displays can use data_
  // without a test.
  Root().SetActive(category != ::dtos::inventory::NONE && TryDisplayCategory(category));
}

bool UnitCategoryNameDisplay::TryDisplayCategory(::dtos::inventory::UnitCategory category) {
  // A hero without an InventoryUnitComponent gets the term "unittype_fortress_hero", any other
  // "unittype_hero".
  const bool guardsFortress = category == ::dtos::inventory::HERO && !data_->TryGetComponent<InventoryUnitComponent>();
  const std::string name = guardsFortress ? "fortress_hero" : ToLowerCase(UnitCategory_Name(category));
  GetComponent<DynamicLocalize>()->SetTerm("unittype_" + name);
  return true;
}

void UnitCategoryIconDisplay::Describe(Fields& fields) {
  BaseUnitCategoryDisplay::Describe(fields);
  fields.Add("styles", styles_);
}

bool UnitCategoryIconDisplay::TryDisplayCategory(::dtos::inventory::UnitCategory category) {
  const UnitCategoryStyle* style = styles_->GetEntry(category);
  ShowIconOf(style, *GetComponent<Image>());
  // Without a style the base hides the whole object, not just the image.
  return style != nullptr;
}

void UnitRarityIconDisplay::Describe(Fields& fields) {
  BaseUnitComponentDisplay::Describe(fields);
  fields.Add("styles", styles_);
}

bool UnitRarityIconDisplay::TryDisplayData(const RarityComponent& component) {
  ShowIconOf(styles_->GetEntry(component.Rarity()), *GetComponent<Image>());
  return true;
}

void UnitRankIconDisplay::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("styles", styles_);
}

void UnitRankIconDisplay::OnDataChanged() {
  // The test for data comes first, and GetRank is asked only for units with rank requirements.
  const bool hasRanks = data_ && GetRankUpRequirements(data_.get());
  ShowIconOf(hasRanks ? styles_->GetEntry(GetRank(data_.get())) : nullptr, *GetComponent<Image>());
}

}  // namespace game
