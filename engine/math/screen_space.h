// A camera may render at a lower resolution than the screen has, and then its pixels aren't the screen's.
#pragma once

#include "engine/math/vectors.h"

namespace game {

/// A width and a height in pixels.
using PixelSize = glm::ivec2;

/// Converts between a y that counts from the bottom of the screen and one that counts from the top.
constexpr Vector2 InvertScreenY(Vector2 point, int screenHeight) {
  return {point.x, static_cast<float>(screenHeight) - point.y};
}

/// Converts a point from the camera's pixels to the screen's, or back. The depth in z stays. If `from` has no pixels,
/// as with a minimised window, nothing changes.
inline Vector3 RescalePixels(Vector3 point, PixelSize from, PixelSize to) {
  if (from.x <= 0 || from.y <= 0) return point;
  return point * Vector3(Vector2(to) / Vector2(from), 1);
}

}  // namespace game
