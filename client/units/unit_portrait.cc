/*
 * Hands a card's data on to the displays that belong to it, and shows those of its parts that are
 * listed in visibleElements_. The parts are set again after new data and after a new list. A
 * collection gives one list to all its portraits.
 */
#include "client/units/unit_portrait.h"

#include <algorithm>

#include "client/toolkit/displays/pass_on.h"
#include "engine/assets/codecs.h"

namespace game {

void UnitPortrait::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("visibleElements", visibleElements_);
  fields.Add("image", image_);
  fields.Add("level", level_);
  fields.Add("rarity", rarity_);
  fields.Add("type", type_);
  fields.Add("rank", rank_);
  fields.Add("cooldown", cooldown_);
  fields.Add("levelAndRankContainer", levelAndRankContainer_);
}

void UnitPortrait::SetVisibleElements(Elements elements) {
  visibleElements_ = std::move(elements);
  UpdateElements();
}

void UnitPortrait::OnDataChanged() {
  PassOn(data_, *this);
  // Comes after PassOn, because a display that receives the data may switch its own object on or
  // off; the list has the last word.
  UpdateElements();
}

void UnitPortrait::UpdateElements() {
  const auto has = [this](ElementType element) { return std::ranges::count(visibleElements_, element) > 0; };
  const auto show = [](const Ref<SceneObject>& object, bool isShown) {
    // A portrait need not have every part.
    if (object) object->SetActive(isShown);
  };
  show(image_, has(ElementType::Image));
  show(level_, has(ElementType::Level));
  show(rarity_, has(ElementType::Rarity));
  show(type_, has(ElementType::UnitType));
  show(rank_, has(ElementType::Rank));
  show(cooldown_, has(ElementType::Cooldown));
  // Holds both parts, so it stays as long as either is wanted.
  show(levelAndRankContainer_, has(ElementType::Level) || has(ElementType::Rank));
}

void UnitPortraitCollectionDisplay::Describe(Fields& fields) {
  BaseObjectCollectionDisplay::Describe(fields);
  fields.Add("portraitElements", portraitElements_);
}

void UnitPortraitCollectionDisplay::OnRebuilt() {
  // Replaces the portraits' own lists after each rebuild, which may have brought new ones.
  for (const Ref<UnitPortrait>& portrait : displays_) portrait->SetVisibleElements(portraitElements_);
}

}  // namespace game
