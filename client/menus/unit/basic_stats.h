// What a unit is, each with its icon and in its colour.
#pragma once

#include "client/toolkit/displays/style_libraries.h"
#include "client/toolkit/unit_component_display.h"
#include "simulation/units/collection_components.h"

namespace game {

class DynamicLocalize;
class Image;

///     BasicStatsRarityDisplay: {styles: styles/rarities.yaml, iconImage: Icon, valueText: Text}
class BasicStatsRarityDisplay final : public BaseUnitComponentDisplay<RarityComponent> {
 public:
  void Describe(Fields& fields) override;

 private:
  bool TryDisplayData(const RarityComponent& component) override;

  Ref<RarityStyleLibrary> styles_;
  Ref<Image> iconImage_;
  Ref<DynamicLocalize> valueText_;
};

///     BasicStatsHouseDisplay: {styles: styles/houses.yaml, iconImage: Icon, valueText: Text, hideIfUnavailable: true}
class BasicStatsHouseDisplay final : public BaseUnitComponentDisplay<HouseMemberComponent> {
 public:
  void Describe(Fields& fields) override;

 private:
  bool TryDisplayData(const HouseMemberComponent& component) override;

  Ref<HouseStyleLibrary> styles_;
  Ref<Image> iconImage_;
  Ref<DynamicLocalize> valueText_;
};

}  // namespace game
