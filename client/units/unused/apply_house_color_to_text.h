#pragma once

#include "client/units/house_displays.h"

namespace game {

///     ApplyHouseColorToText: {skin: styles/houses.yaml, gradientType: UnitTitle, mode: FullGradient}
class ApplyHouseColorToText final : public EntityHouseStyleDisplay {
 public:
  enum class Mode { FullGradient, PrimaryColor, SecondaryColor };
  friend constexpr const char* EnumNames(Mode) { return "FullGradient PrimaryColor SecondaryColor"; }

  void Describe(Fields& fields) override;
  void ApplyStyle(const HouseStyle& style) override;

 private:
  HouseStyle::GradientType gradientType_ = HouseStyle::GradientType::UnitTitle;
  Mode mode_ = Mode::FullGradient;
};

}  // namespace game
