// Displays of what kind of unit an entity is. The icons go into the `Image` beside them.
#pragma once

#include "client/toolkit/displays/style_libraries.h"
#include "client/toolkit/unit_component_display.h"
#include "client/units/upgradeable_unit_display.h"
#include "simulation/units/collection_components.h"

namespace game {

/// Raises its event for each entity that is of the kind, or for each that isn't.
///
///     ChosenEntityTypeDisplay: {shouldBeCorrectType: true, typeMatched: [{Ribbon.SetActive: true}]}
class BaseEntityTypeDisplay : public BaseObjectDisplay<Shared<Entity>> {
 public:
  void Describe(Fields& fields) override;

  WiredEvent<> TypeMatched;

 private:
  virtual bool IsCorrectType() const = 0;
  void OnDataChanged() override;

  bool shouldBeCorrectType_ = true;
};

/// For heroes.
class ChosenEntityTypeDisplay final : public BaseEntityTypeDisplay {
  bool IsCorrectType() const override;
};

/// Hides its object for an entity without a category.
class BaseUnitCategoryDisplay : public BaseObjectDisplay<Shared<Entity>> {
  virtual bool TryDisplayCategory(::dtos::inventory::UnitCategory category) = 0;
  void OnDataChanged() override;
};

/// Beside a `DynamicLocalize`.
class UnitCategoryNameDisplay final : public BaseUnitCategoryDisplay {
  bool TryDisplayCategory(::dtos::inventory::UnitCategory category) override;
};

///     UnitCategoryIconDisplay: {styles: styles/unit_categories.yaml}
class UnitCategoryIconDisplay final : public BaseUnitCategoryDisplay {
 public:
  void Describe(Fields& fields) override;

 private:
  bool TryDisplayCategory(::dtos::inventory::UnitCategory category) override;

  Ref<UnitCategoryStyleLibrary> styles_;
};

///     UnitRarityIconDisplay: {styles: styles/rarities.yaml}
class UnitRarityIconDisplay final : public BaseUnitComponentDisplay<RarityComponent> {
 public:
  void Describe(Fields& fields) override;

 private:
  bool TryDisplayData(const RarityComponent& component) override;

  Ref<RarityStyleLibrary> styles_;
};

/// Shows nothing for a unit that has no ranks.
///
///     UnitRankIconDisplay: {styles: styles/ranks.yaml}
class UnitRankIconDisplay final : public UpgradeableUnitDisplay {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnDataChanged() override;

  Ref<RankStyleLibrary> styles_;
};

}  // namespace game
