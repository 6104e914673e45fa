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

/// The box along the axes around a box that is moved, turned and scaled.
inline Bounds TransformBounds(const Matrix4& matrix, const Bounds& bounds) {
  const Vector3 center = matrix * Vector4(bounds.Center(), 1);
  const Vector3 half = bounds.Size() * 0.5f;
  const Vector3 reach = glm::abs(matrix[0]) * half.x + glm::abs(matrix[1]) * half.y + glm::abs(matrix[2]) * half.z;
  return {center - reach, center + reach};
}

}  // namespace game
