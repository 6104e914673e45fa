// Between the simulation's fixed-point vectors and the engine's floats. A `Fixed2` lies on the battlefield, which is
// the engine's XZ plane: its place in the world is `X0Y(ToVector2(point))`.
#pragma once

#include "engine/math/vectors.h"
#include "simulation/math/fixed_vectors.h"

namespace game {

constexpr Vector2 ToVector2(const Fixed2& v) { return {static_cast<float>(v.X), static_cast<float>(v.Y)}; }
constexpr Vector3 ToVector3(const Fixed3& v) {
  return {static_cast<float>(v.X), static_cast<float>(v.Y), static_cast<float>(v.Z)};
}

/// These truncate towards zero. A coordinate outside the range of `Fixed` is clamped, and NaN becomes 0.
inline Fixed2 ToFixed2(Vector2 v) { return {Fixed(v.x), Fixed(v.y)}; }
inline Fixed3 ToFixed3(Vector3 v) { return {Fixed(v.x), Fixed(v.y), Fixed(v.z)}; }

}  // namespace game
