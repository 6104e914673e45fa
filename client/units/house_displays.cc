#include "client/units/house_displays.h"

#include "base/log.h"
#include "client/toolkit/effects/gradient.h"
#include "client/toolkit/enum_codec.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/image.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/units/houses.h"

namespace game {

void EntityHouseStyleDisplay::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("skin", skin_);
  fields.Add("overrideHouse", overrideHouse_);
  fields.Add("useOpposingHouse", useOpposingHouse_);
  fields.Add("hideIfUnavailable", hideIfUnavailable_);
}

void EntityHouseStyleDisplay::ApplyHouse(core::House house) {
  const HouseStyle* style = skin_->GetEntry(house);
  if (!style) return Log::Error("No style defined for house {}", core::House_Name(house));
  ApplyStyle(*style);
}

void EntityHouseStyleDisplay::OnStart() {
  if (overrideHouse_ != core::NoHouse) ApplyHouse(overrideHouse_);
}

void EntityHouseStyleDisplay::OnDataChanged() {
  const core::House house = GetHouse(data_.get());
  const bool followsUnit = house != core::NoHouse && overrideHouse_ == core::NoHouse;
  if (followsUnit) ApplyHouse(useOpposingHouse_ ? GetOpposingHouse(house) : house);
  Root().SetActive(followsUnit || !hideIfUnavailable_);
}

void UnitHouseIconDisplay::Describe(Fields& fields) {
  EntityHouseStyleDisplay::Describe(fields);
  fields.Add("iconType", iconType_);
}

void UnitHouseIconDisplay::ApplyStyle(const HouseStyle& style) {
  GetComponent<Image>()->SetSprite(style.GetIcon(iconType_));
}

void ApplyHouseColorToGradient::Describe(Fields& fields) {
  EntityHouseStyleDisplay::Describe(fields);
  fields.Add("ignoreAlpha", ignoreAlpha_);
  fields.Add("gradientType", gradientType_);
}

void ApplyHouseColorToGradient::ApplyStyle(const HouseStyle& style) {
  const HouseStyle::Gradient& colors = style.GetGradient(gradientType_);
  const Ref<Gradient> gradient = GetComponent<Gradient>();
  const auto paint = [this](Color old, Color color) {
    return Color{color.r, color.g, color.b, ignoreAlpha_ ? old.a : color.a};
  };
  const CornerColors& old = gradient->Corners();
  gradient->SetCorners({paint(old.TopLeft, colors.PrimaryColor), paint(old.TopRight, colors.PrimaryColor),
                        paint(old.BottomLeft, colors.SecondaryColor), paint(old.BottomRight, colors.SecondaryColor)});
}

void ApplyHouseColorToGraphic::Describe(Fields& fields) {
  EntityHouseStyleDisplay::Describe(fields);
  fields.Add("gradientType", gradientType_);
}

void ApplyHouseColorToGraphic::ApplyStyle(const HouseStyle& style) {
  const Ref<Graphic> graphic = GetComponent<Graphic>();
  if (!initialColor_) initialColor_ = graphic->GetColor();
  graphic->SetColor(*initialColor_ * style.GetGradient(gradientType_).PrimaryColor);
}

}  // namespace game
