/*
 * Reads rotations, colours, rectangles and enumerators from YAML nodes. Each function checks the
 * shape of its node first, and code after a `FailExpecting` relies on it not returning.
 */
#include "engine/assets/codecs.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cstdint>

#include "base/text.h"
#include "engine/math/rotations.h"

namespace game {

void Codec<Quaternion>::Read(const YamlNode& node, Quaternion& value, AssetReader& reader) {
  // The vector codec also takes one number for all coordinates, so without this check `90` would
  // turn all three axes.
  if (!node.IsList()) node.FailExpecting("3 angles");
  Vector3 degrees{0};
  Codec<Vector3>::Read(node, degrees, reader);
  value = FromEulerAngles(degrees);
}

Color ReadColor(const YamlNode& node) {
  Vector4 channels{0};
  if (node.IsList()) {
    if (node.Children.size() != 4) node.FailExpecting("4 numbers");
    for (int i = 0; i < 4; ++i) channels[i] = node.Children[static_cast<size_t>(i)].AsNumber<float>();
  } else {
    // Six digits become opaque: "#2F7DFF" is read as "#2F7DFFFF".
    const std::string text = node.Scalar.size() == 7 ? node.Scalar + "FF" : node.Scalar;
    uint32_t bits = 0;
    const char* end = text.data() + text.size();
    // `from_chars` stops at the first character that isn't a hex digit, so an end pointer short of
    // `end` means a bad digit. Eight digits always fit into 32 bits.
    if (text.size() != 9 || text[0] != '#' || std::from_chars(text.data() + 1, end, bits, 16).ptr != end) {
      node.FailExpecting("a colour in quotes, such as \"#2F7DFF\"");
    }
    // The shift binds tighter than `&`. In #2F7DFF80, red is 0x2F = 47, which gives 47 / 255 =
    // 0.18.
    channels = Vector4(bits >> 24, bits >> 16 & 255, bits >> 8 & 255, bits & 255) / 255.0f;
  }
  return {channels.r, channels.g, channels.b, channels.a};
}

void Codec<Rect>::Read(const YamlNode& node, Rect& value, AssetReader& reader) {
  if (!node.IsList()) node.FailExpecting("4 numbers");
  Vector4 numbers{0};
  Codec<Vector4>::Read(node, numbers, reader);
  value = {numbers[0], numbers[1], numbers[2], numbers[3]};
}

size_t ReadEnumerator(const YamlNode& node, std::string_view names) {
  const std::vector<std::string_view> all = Split(names, ' ');
  const auto found = std::ranges::find(all, node.Scalar);
  if (found == all.end()) node.FailExpecting(fmt::format("one of {}", fmt::join(all, ", ")));
  // The position is the enumerator's value, so "Right" in "Left Right" gives 1.
  return static_cast<size_t>(found - all.begin());
}

}  // namespace game
