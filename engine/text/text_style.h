// How labels look, shared among templates. Only the font is needed.
//
//     TextStyle:
//       font: vollkorn_black.font
//       letterSpacing: 0.02                # in ems, as are the other lengths
//       outlineWidth: 0.075
//       outlineColor: "#1B1430"
//       shadowOffset: [0, -0.07]
//       shadowColor: "#00000080"           # otherwise the outline's
//       gradient: ["#FFFFFF", "#FFE6A8"]   # top and bottom, or top left, top right, bottom left and bottom right
//
// A gradient that code switches between can be an asset of its own:
//
//     TextGradient: {colors: ["#FFF0B0", "#FFC83A"]}
#pragma once

#include <optional>

#include "engine/assets/codecs.h"
#include "engine/text/font.h"

namespace game {

struct CornerColors {
  bool operator==(const CornerColors&) const = default;

  /// (0, 0) is the bottom left corner and (1, 1) the top right one. Beyond them the colours go on changing.
  Color At(Vector2 point) const;

  Color TopLeft = WHITE, TopRight = WHITE, BottomLeft = WHITE, BottomRight = WHITE;
};

template <>
struct Codec<CornerColors> {
  static void Read(const YamlNode& node, CornerColors& value, AssetReader& reader);
};

class TextGradient final : public Asset {
 public:
  void Describe(Fields& fields) override { fields.Add("colors", Colors); }

  CornerColors Colors;
};

class TextStyle final : public Asset {
 public:
  void Describe(Fields& fields) override;

  Ref<Font> Face;
  float LetterSpacing = 0;
  /// Small text gets a wider one, so that it can still be seen. More than 0.14 isn't possible.
  float OutlineWidth = 0;
  Color OutlineColor{0, 0, 0, 1};
  Vector2 ShadowOffset{0};
  std::optional<Color> ShadowColor;
  std::optional<CornerColors> Gradient;
};

}  // namespace game
