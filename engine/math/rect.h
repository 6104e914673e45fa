#pragma once

#include "engine/math/vectors.h"

namespace game {

/// A rectangle along the axes. `x` and `y` are the corner with the smallest coordinates.
struct Rect {
  float x = 0, y = 0, width = 0, height = 0;
  bool operator==(const Rect&) const = default;

  static Rect FromMinMax(Vector2 min, Vector2 max) { return {min.x, min.y, max.x - min.x, max.y - min.y}; }

  Vector2 Min() const { return {x, y}; }
  Vector2 Max() const { return {x + width, y + height}; }
  Vector2 Size() const { return {width, height}; }
  Vector2 Center() const { return {x + width / 2, y + height / 2}; }
  /// The minimum edges belong to it, and the maximum edges don't.
  bool Contains(Vector2 point) const {
    return point.x >= x && point.y >= y && point.x < x + width && point.y < y + height;
  }
};

/// The rectangle, grown just enough to reach the point.
Rect Encapsulate(const Rect& rect, Vector2 point);

/// Where the point lies on each axis: 0 at the minimum edge and 1 at the maximum edge, not clamped. On an axis without
/// any extent it is 0.
Vector2 GetCoordinate(const Rect& rect, Vector2 point);

}  // namespace game
