// Matrices that only move, turn and scale, as all in a scene do.
#pragma once

#include <bit>

#include "engine/math/vectors.h"

namespace game {

/// Four numbers that the processor works on at once. With GLM's vectors, compilers often fail to see that it could.
using Lanes [[gnu::vector_size(16)]] = float;

inline Lanes ToLanes(const Vector4& vector) { return std::bit_cast<Lanes>(vector); }
inline Vector4 ToVector4(Lanes lanes) { return std::bit_cast<Vector4>(lanes); }
inline Lanes Abs(Lanes lanes) { return lanes < 0 ? -lanes : lanes; }

/// The product of two such matrices. It leaves out what is 0.
inline Matrix4 CombineAffine(const Matrix4& parent, const Matrix4& child) {
  const Lanes x = ToLanes(parent[0]), y = ToLanes(parent[1]), z = ToLanes(parent[2]);
  const auto turn = [&](const Vector4& axis) { return x * axis.x + y * axis.y + z * axis.z; };
  return {ToVector4(turn(child[0])), ToVector4(turn(child[1])), ToVector4(turn(child[2])),
          ToVector4(turn(child[3]) + ToLanes(parent[3]))};
}

/// Where such a matrix takes a point. The last number is 1.
inline Lanes TakePoint(const Matrix4& matrix, Vector3 point) {
  return (ToLanes(matrix[0]) * point.x + ToLanes(matrix[1]) * point.y) +
         (ToLanes(matrix[2]) * point.z + ToLanes(matrix[3]));
}

/// How far a box reaches from its middle along each axis, after such a matrix has turned and scaled it.
inline Lanes TakeReach(const Matrix4& matrix, Vector3 reach) {
  return Abs(ToLanes(matrix[0])) * reach.x + Abs(ToLanes(matrix[1])) * reach.y + Abs(ToLanes(matrix[2])) * reach.z;
}

}  // namespace game
