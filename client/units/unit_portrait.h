// The card that stands for a unit wherever units are listed. kit/unit_portrait.yaml is the usual one.
//
//     UnitPortrait:
//       visibleElements: [Image, Level]    # by default all but Cooldown
//       image: Picture                     # the objects of the elements; each is optional
//       level: Level
//       rarity: Rarity
//       type: Type
//       rank: Rank
//       cooldown: Cooldown
//       levelAndRankContainer: Badge
#pragma once

#include <vector>

#include "client/toolkit/displays/collection_display.h"
#include "client/units/multiply_tint.h"

namespace game {

class Entity;

/// It hands its unit to all displays below it.
class UnitPortrait final : public BaseObjectDisplay<Shared<Entity>> {
 public:
  enum class ElementType { Image, Level, House, Rarity, UnitType, Rank, Cooldown };
  friend constexpr const char* EnumNames(ElementType) { return "Image Level House Rarity UnitType Rank Cooldown"; }
  using Elements = std::vector<ElementType>;

  /// For a unit that the player doesn't own.
  static constexpr Color DisabledTint{0.2f, 0.2f, 0.2f, 1};

  void Describe(Fields& fields) override;

  const Elements& VisibleElements() const { return visibleElements_; }
  void SetVisibleElements(Elements elements);
  Color Tint() const { return tint_.Get(); }
  void SetTint(Color tint) { tint_.Set(Owner(), tint); }

 private:
  void OnCreated() override { UpdateElements(); }
  void OnDataChanged() override;
  void UpdateElements();

  Elements visibleElements_ = {ElementType::Image,  ElementType::Level,    ElementType::House,
                               ElementType::Rarity, ElementType::UnitType, ElementType::Rank};
  Ref<SceneObject> image_, level_, rarity_, type_, rank_, cooldown_, levelAndRankContainer_;
  MultiplyTint tint_;
};

///     UnitPortraitCollectionDisplay: {elementTemplate: kit/unit_portrait.yaml, portraitElements: [Image, Level]}
class UnitPortraitCollectionDisplay final : public BaseObjectCollectionDisplay<Shared<Entity>, UnitPortrait> {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnRebuilt() override;

  UnitPortrait::Elements portraitElements_;
};

}  // namespace game
