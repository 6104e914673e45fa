#pragma once

#include "engine/math/vectors.h"

namespace game {

/// A box along the axes.
struct Bounds {
  Vector3 Min{0};
  Vector3 Max{0};
  bool operator==(const Bounds&) const = default;

  Vector3 Center() const { return (Min + Max) * 0.5f; }
  Vector3 Size() const { return Max - Min; }
};

/// The smallest box around both.
inline Bounds Encapsulate(const Bounds& a, const Bounds& b) { return {glm::min(a.Min, b.Min), glm::max(a.Max, b.Max)}; }

}  // namespace game
