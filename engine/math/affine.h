#pragma once

#include "engine/math/vectors.h"

namespace game {

/// The product of two matrices that only move, turn and scale, as all in a scene do. It leaves out what is 0.
inline Matrix4 CombineAffine(const Matrix4& parent, const Matrix4& child) {
  const auto turn = [&](const Vector4& axis) { return parent[0] * axis.x + parent[1] * axis.y + parent[2] * axis.z; };
  return {turn(child[0]), turn(child[1]), turn(child[2]), turn(child[3]) + parent[3]};
}

}  // namespace game
