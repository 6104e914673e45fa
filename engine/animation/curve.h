#pragma once

#include <functional>
#include <vector>

#include "engine/assets/fields.h"

namespace game {

/// A number that changes with time: cubic Hermite pieces between keys. Before the first key and after the last, it
/// keeps their values.
struct Curve {
  struct Key {
    float Time = 0;
    float Value = 0;
    float InTangent = 0;  // slopes, in value per time
    float OutTangent = 0;
    bool operator==(const Key&) const = default;
  };

  static Curve Constant(float value) { return {{{0, value}}}; }
  static Curve Linear(float startTime, float startValue, float endTime, float endValue);

  /// 0 if it has no keys.
  float Evaluate(float time) const;
  /// The time of the last key.
  float EndTime() const { return Keys.empty() ? 0 : Keys.back().Time; }

  /// In the order of their times. Two keys with the same time make a jump.
  std::vector<Key> Keys;
};

/// A number is a constant. Otherwise it is a list of keys:
///
///     [time, value]            the curve goes smoothly through it and doesn't overshoot; flat at the two ends
///     [time, value, linear]    the pieces on both sides of it point straight at their neighbours
///     [time, value, in, out]   with these tangents
///
/// Plain values, such as `[0, 5, 0]`, are spread evenly from 0 to 1. `{linear: [[0, 0], [1, 5]]}` makes all keys
/// linear.
template <>
struct Codec<Curve> {
  static void Read(const YamlNode& node, Curve& curve, AssetReader& reader);
};

/// How the keys of a curve are read where they are more than plain numbers, as in the tracks of a clip.
struct CurveFormat {
  std::function<float(const YamlNode& value)> ReadValue;
  /// The time over which plain values are spread.
  float Length = 1;
  /// Whether a curve with keys at 0 and at the length goes smoothly from its end into its start.
  bool IsLoop = false;
};

/// Reads a list of keys, or `{linear: keys}`.
Curve ReadCurveKeys(const YamlNode& node, const CurveFormat& format);

}  // namespace game
