#include "engine/text/text_style.h"

#include <vector>

namespace game {

Color CornerColors::At(Vector2 point) const {
  const auto mix = [&](float Color::*channel) {
    return glm::mix(glm::mix(BottomLeft.*channel, BottomRight.*channel, point.x),
                    glm::mix(TopLeft.*channel, TopRight.*channel, point.x), point.y);
  };
  return {mix(&Color::r), mix(&Color::g), mix(&Color::b), mix(&Color::a)};
}

void Codec<CornerColors>::Read(const YamlNode& node, CornerColors& value, AssetReader& reader) {
  std::vector<Color> colors;
  Codec<std::vector<Color>>::Read(node, colors, reader);
  if (colors.size() == 2) {
    value = {colors[0], colors[0], colors[1], colors[1]};
  } else if (colors.size() == 4) {
    value = {colors[0], colors[1], colors[2], colors[3]};
  } else {
    node.FailExpecting("2 or 4 colours");
  }
}

void TextStyle::Describe(Fields& fields) {
  fields.Add("font", Face);
  fields.Add("letterSpacing", LetterSpacing);
  fields.Add("outlineWidth", OutlineWidth);
  fields.Add("outlineColor", OutlineColor);
  fields.Add("shadowOffset", ShadowOffset);
  fields.Add("shadowColor", ShadowColor);
  fields.Add("gradient", Gradient);
}

}  // namespace game
