#include "engine/math/rect.h"

namespace game {

Rect Encapsulate(const Rect& rect, Vector2 point) {
  const Vector2 min = glm::min(rect.Min(), point);
  const Vector2 max = glm::max(rect.Max(), point);
  // Working the size out again from the same corners could change it by rounding.
  return min == rect.Min() && max == rect.Max() ? rect : Rect::FromMinMax(min, max);
}

Vector2 GetCoordinate(const Rect& rect, Vector2 point) {
  const Vector2 offset = point - rect.Min();
  return {rect.width == 0 ? 0 : offset.x / rect.width, rect.height == 0 ? 0 : offset.y / rect.height};
}

}  // namespace game
