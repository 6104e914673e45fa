#include "client/units/unused/apply_house_color_to_text.h"

#include "client/toolkit/enum_codec.h"
#include "engine/assets/codecs.h"
#include "engine/text/label.h"

namespace game {

void ApplyHouseColorToText::Describe(Fields& fields) {
  EntityHouseStyleDisplay::Describe(fields);
  fields.Add("gradientType", gradientType_);
  fields.Add("mode", mode_);
}

void ApplyHouseColorToText::ApplyStyle(const HouseStyle& style) {
  const HouseStyle::Gradient& colors = style.GetGradient(gradientType_);
  const Color top = mode_ == Mode::SecondaryColor ? colors.SecondaryColor : colors.PrimaryColor;
  const Color bottom = mode_ == Mode::PrimaryColor ? colors.PrimaryColor : colors.SecondaryColor;
  const Ref<Label> label = GetComponent<Label>();
  label->SetColor(WHITE);
  label->SetGradientEnabled(true);
  label->SetGradient(CornerColors{top, top, bottom, bottom});
  label->SetOutlineColor(top);
}

}  // namespace game
