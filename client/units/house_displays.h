// Displays that paint the component beside them in the style of a unit's house. All have these fields:
//
//     ApplyHouseColorToGraphic:
//       skin: styles/houses.yaml
//       overrideHouse: Rage         # always this house, whatever the unit
//       useOpposingHouse: true
//       hideIfUnavailable: true     # for a unit without a house
#pragma once

#include <optional>

#include "client/toolkit/displays/style_libraries.h"
#include "client/toolkit/object_display.h"

namespace game {

class Entity;

class EntityHouseStyleDisplay : public BaseObjectDisplay<Shared<Entity>> {
 public:
  void Describe(Fields& fields) override;

  /// Logs an error for a house without a style.
  void ApplyHouse(core::House house);
  virtual void ApplyStyle(const HouseStyle& style) = 0;

 private:
  void OnStart() override;
  void OnDataChanged() override;

  Ref<HouseStyleLibrary> skin_;
  core::House overrideHouse_ = core::NoHouse;
  bool useOpposingHouse_ = false;
  bool hideIfUnavailable_ = false;
};

///     UnitHouseIconDisplay: {skin: styles/houses.yaml, iconType: Large}
class UnitHouseIconDisplay final : public EntityHouseStyleDisplay {
 public:
  void Describe(Fields& fields) override;
  void ApplyStyle(const HouseStyle& style) override;

 private:
  HouseStyle::IconType iconType_ = HouseStyle::IconType::Normal;
};

/// The primary colour goes to the top of the `Gradient`, and the secondary one to its bottom.
///
///     ApplyHouseColorToGradient: {skin: styles/houses.yaml, gradientType: UnitFrame, ignoreAlpha: true}
class ApplyHouseColorToGradient final : public EntityHouseStyleDisplay {
 public:
  void Describe(Fields& fields) override;
  void ApplyStyle(const HouseStyle& style) override;

 private:
  bool ignoreAlpha_ = true;
  HouseStyle::GradientType gradientType_ = HouseStyle::GradientType::UnitFrame;
};

/// Multiplies the colour that the graphic had at first by the primary colour.
///
///     ApplyHouseColorToGraphic: {skin: styles/houses.yaml, gradientType: UnitFrame}
class ApplyHouseColorToGraphic final : public EntityHouseStyleDisplay {
 public:
  void Describe(Fields& fields) override;
  void ApplyStyle(const HouseStyle& style) override;

 private:
  HouseStyle::GradientType gradientType_ = HouseStyle::GradientType::UnitFrame;
  std::optional<Color> initialColor_;
};

}  // namespace game
