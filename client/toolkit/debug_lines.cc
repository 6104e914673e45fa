/*
 * Breaks circles and arcs into straight segments and stores every segment in world space. Both
 * circle overloads end in DrawLine, which applies Matrix and copies Tint, so changing either later
 * leaves the lines already stored as they are.
 */
#include "client/toolkit/debug_lines.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "engine/math/rotations.h"
#include "engine/math/scalars.h"

namespace game {
namespace {

/// Keeps a tiny step or a huge angle from filling the memory.
constexpr int MAX_CIRCLE_SEGMENTS = 3600;

}  // namespace

void DebugLines::DrawLine(Vector3 from, Vector3 to) {
  lines_.push_back({Matrix * Vector4(from, 1), Matrix * Vector4(to, 1), Tint});
}

void DebugLines::DrawCircle(Vector3 center, Quaternion rotation, float radius, float startAngle, float endAngle) {
  // Negated, so that NaN is refused along with zero and negative steps.
  if (!(CircleStep > 0)) throw std::invalid_argument("[DebugLines] The step of a circle must be positive.");
  const auto pointAt = [&](float degrees) {
    const float radians = glm::radians(degrees);
    return center + rotation * Vector3(-std::sin(radians), std::cos(radians), 0) * radius;
  };
  const float range = endAngle - startAngle;
  // By default 360 / 5 gives 72 segments. An end angle below the start gives no positive count, so
  // nothing is drawn.
  const int segments = std::min(RoundToInt(range / CircleStep), MAX_CIRCLE_SEGMENTS);
  Vector3 previous = pointAt(startAngle);
  for (int i = 1; i <= segments; ++i) {
    // Measured from the start rather than from the previous point, so that rounding errors don't
    // add up along the circle.
    const Vector3 point = pointAt(startAngle + range * (static_cast<float>(i) / static_cast<float>(segments)));
    DrawLine(previous, point);
    previous = point;
  }
}

void DebugLines::DrawCircle(Vector3 center, Vector3 up, float radius, float startAngle, float endAngle) {
  DrawCircle(center, LookRotation(up), radius, startAngle, endAngle);
}

}  // namespace game
