/*
 * Turns YAML into curves and samples them. Reading takes two passes: `ReadTimesAndValues` checks
 * the rows and fills in times and values, then `ReadCurveKeys` works out the tangents, which
 * depend on the neighbours on both sides. Key i comes from row i, so the second pass can look at
 * the row's cells again. `Evaluate` relies on the time order that the first pass checks.
 */
#include "engine/animation/curve.h"

#include <algorithm>
#include <utility>

#include "base/yaml.h"

namespace game {
namespace {

// Gives 0 for two keys at the same time, so a jump doesn't divide by 0. A smooth key beside a jump
// becomes flat.
float SlopeBetween(const Curve::Key& from, const Curve::Key& to) {
  return to.Time > from.Time ? (to.Value - from.Value) / (to.Time - from.Time) : 0;
}

/// The harmonic mean keeps the curve between the values of its keys.
float SmoothSlope(float before, float after) { return before * after > 0 ? 2 * before * after / (before + after) : 0; }

std::vector<Curve::Key> ReadTimesAndValues(const std::vector<YamlNode>& rows, const CurveFormat& format) {
  std::vector<Curve::Key> keys;
  for (const YamlNode& row : rows) {
    if (rows[0].IsScalar() && row.IsScalar()) {
      if (format.Length <= 0) row.Fail("values without times need a 'length' to be spread over");
      // Three values get the shares 0, 0.5 and 1. The minimum of 2 rows keeps a single value from
      // dividing 0 by 0 and puts it at time 0.
      const float share = static_cast<float>(keys.size()) / static_cast<float>(std::max<size_t>(rows.size(), 2) - 1);
      keys.push_back({share * format.Length, format.ReadValue(row)});
      continue;
    }
    const std::vector<YamlNode>& cells = row.Children;
    const bool isKey = cells.size() == 2 || cells.size() == 4 || (cells.size() == 3 && cells[2].Scalar == "linear");
    if (!row.IsList() || !isKey || rows[0].IsScalar()) {
      row.Fail("a key is [time, value], [time, value, linear] or [time, value, in, out], unless all are plain values");
    }
    const float time = cells[0].AsNumber<float>();
    if (!keys.empty() && time < keys.back().Time) row.Fail("keys must be in the order of their times");
    keys.push_back({time, format.ReadValue(cells[1])});
  }
  return keys;
}

}  // namespace

Curve Curve::Linear(float startTime, float startValue, float endTime, float endValue) {
  const float slope = SlopeBetween({startTime, startValue}, {endTime, endValue});
  return {{{startTime, startValue, slope, slope}, {endTime, endValue, slope, slope}}};
}

float Curve::Evaluate(float time) const {
  if (Keys.empty()) return 0;
  // The comparison is strict, so at the very time of a jump the later key counts, and `span` below
  // is above 0.
  const auto next = std::ranges::find_if(Keys, [time](const Key& key) { return key.Time > time; });  // there are few
  if (next == Keys.begin()) return next->Value;
  const Key& from = *(next - 1);
  if (next == Keys.end()) return from.Value;
  const float span = next->Time - from.Time;
  const float t = (time - from.Time) / span;
  const float rest = 1 - t;
  // Between flat keys (0, 0) and (1, 10), time 0.25 gives 10 * 0.0625 * 2.5 = 1.5625.
  return from.Value + (next->Value - from.Value) * t * t * (3 - 2 * t) +
         span * t * rest * (from.OutTangent * rest - next->InTangent * t);
}

void Codec<Curve>::Read(const YamlNode& node, Curve& curve, AssetReader&) {
  const auto readNumber = [](const YamlNode& value) { return value.AsNumber<float>(); };
  curve = node.IsScalar() ? Curve::Constant(readNumber(node)) : ReadCurveKeys(node, {readNumber});
}

Curve ReadCurveKeys(const YamlNode& node, const CurveFormat& format) {
  const YamlNode* linear = node.IsMap() && node.Children.size() == 1 ? node.Find("linear") : nullptr;
  const std::vector<YamlNode>& rows = (linear ? *linear : node).AsList();
  std::vector<Curve::Key> keys = ReadTimesAndValues(rows, format);
  const size_t count = keys.size();
  // The ends of a closed loop borrow each other's slope, so smooth keys there get the same tangent
  // and the seam has no kink.
  const bool isClosed = format.IsLoop && count > 1 && keys[0].Time == 0 && keys.back().Time == format.Length;
  const float beforeFirst = isClosed ? SlopeBetween(keys[count - 2], keys[count - 1]) : 0;
  const float afterLast = isClosed ? SlopeBetween(keys[0], keys[1]) : 0;
  for (size_t i = 0; i < count; ++i) {
    const std::vector<YamlNode>& cells = rows[i].Children;
    const float before = i > 0 ? SlopeBetween(keys[i - 1], keys[i]) : beforeFirst;
    const float after = i + 1 < count ? SlopeBetween(keys[i], keys[i + 1]) : afterLast;
    const bool isGiven = cells.size() == 4;
    const bool isLinear = linear || cells.size() == 3;
    // Slopes of 2 and 6 give 24 / 8 = 3; 2 and -1 give 0, a flat peak. An open end has 0 on its
    // outer side, so a smooth key is flat there too. Given tangents win even within `{linear:
    // ...}`.
    keys[i].InTangent = isGiven ? cells[2].AsNumber<float>() : isLinear ? before : SmoothSlope(before, after);
    keys[i].OutTangent = isGiven ? cells[3].AsNumber<float>() : isLinear ? after : SmoothSlope(before, after);
  }
  return {std::move(keys)};
}

}  // namespace game
