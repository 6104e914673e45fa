#pragma once

#include <vector>

#include "engine/assets/fields.h"
#include "engine/math/color.h"

namespace game {

/// Colours along a line, usually from 0 to 1, with straight blends between them.
struct ColorGradient {
  struct Key {
    float Time = 0;
    Color Value;
  };

  /// Beyond its ends it keeps their colours. White if it has no keys.
  Color Evaluate(float time) const;

  std::vector<Key> Keys;  // in the order of their times
};

/// One colour, or colours that are spread evenly, or keys: `[[0, "#FFD84A"], [0.8, "#F5901A"], [1, "#F5901A00"]]`.
template <>
struct Codec<ColorGradient> {
  static void Read(const YamlNode& node, ColorGradient& gradient, AssetReader& reader);
};

}  // namespace game
