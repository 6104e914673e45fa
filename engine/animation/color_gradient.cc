/*
 * Blends between the two keys around a time, and reads such keys from one colour, an even spread
 * or timed pairs. Both sides rely on keys sorted by time.
 */
#include "engine/animation/color_gradient.h"

#include <algorithm>

#include "engine/assets/codecs.h"

namespace game {

Color ColorGradient::Evaluate(float time) const {
  if (Keys.empty()) return WHITE;
  // Of keys with equal times the last one counts, and `next` lies strictly after `time`, so the
  // division below never has a gap of 0.
  const auto next = std::ranges::upper_bound(Keys, time, {}, &Key::Time);
  if (next == Keys.begin()) return next->Value;
  const Key& from = *(next - 1);
  if (next == Keys.end()) return from.Value;
  return Lerp(from.Value, next->Value, (time - from.Time) / (next->Time - from.Time));
}

void Codec<ColorGradient>::Read(const YamlNode& node, ColorGradient& gradient, AssetReader& reader) {
  std::vector<ColorGradient::Key>& keys = gradient.Keys;
  keys.clear();
  if (node.IsScalar()) return Codec<Color>::Read(node, keys.emplace_back().Value, reader);
  const std::vector<YamlNode>& rows = node.AsList();
  for (const YamlNode& row : rows) {
    const bool hasTime = row.IsList() && row.Children.size() == 2;
    // Three plain colours get 0, 0.5 and 1; the minimum of 2 keeps a single one from dividing by
    // 0.
    const float time = hasTime
                           ? row.Children[0].AsNumber<float>()
                           : static_cast<float>(keys.size()) / static_cast<float>(std::max<size_t>(rows.size(), 2) - 1);
    if (!keys.empty() && time < keys.back().Time) row.Fail("keys must be in the order of their times");
    Codec<Color>::Read(hasTime ? row.Children[1] : row, keys.emplace_back(ColorGradient::Key{time, {}}).Value, reader);
  }
}

}  // namespace game
