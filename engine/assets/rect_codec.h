/*
 * Reads a rectangle from a YAML list through the vector codec.
 */
#pragma once

#include "engine/assets/codecs.h"
#include "engine/math/rect.h"

namespace game {

/// `[x, y, width, height]`.
template <>
struct Codec<Rect> {
  static void Read(const YamlNode& node, Rect& value, AssetReader& reader) {
    // That codec would accept a lone number and use it for all four.
    if (!node.IsList()) node.FailExpecting("4 numbers");
    Vector4 numbers{0};
    Codec<Vector4>::Read(node, numbers, reader);
    value = {numbers[0], numbers[1], numbers[2], numbers[3]};
  }
};

}  // namespace game
