#pragma once

#include "engine/assets/fields.h"
#include "engine/core/chance.h"

namespace game {

/// A number that is drawn anew each time, evenly between two limits.
struct RandomRange {
  RandomRange(float constant = 0) : Min(constant), Max(constant) {}
  RandomRange(float min, float max) : Min(min), Max(max) {}

  float Draw(Chance& chance) const { return Min == Max ? Min : chance.Between(Min, Max); }

  float Min;
  float Max;
};

/// A number, or `[min, max]`.
template <>
struct Codec<RandomRange> {
  static void Read(const YamlNode& node, RandomRange& range, AssetReader& reader);
};

}  // namespace game
