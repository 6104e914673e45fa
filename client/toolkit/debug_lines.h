#pragma once

#include <vector>

#include "engine/math/color.h"
#include "engine/math/vectors.h"

namespace game {

/// Collects lines for a developer's overlay, which renders them.
class DebugLines {
 public:
  /// In the world.
  struct Line {
    Vector3 From;
    Vector3 To;
    Color Tint;
  };

  // These apply to all that is drawn from now on.

  Color Tint = WHITE;
  /// From the given points into the world.
  Matrix4 Matrix{1};
  /// Degrees between two points of a circle.
  float CircleStep = 5;

  void DrawLine(Vector3 from, Vector3 to);

  /// A circle or an arc around the rotation's forward axis. Angles are in degrees: 0 is on the rotation's up axis and
  /// 90 on its left. Throws std::invalid_argument unless the step is positive.
  void DrawCircle(Vector3 center, Quaternion rotation, float radius, float startAngle = 0, float endAngle = 360);
  /// The same in the plane that is perpendicular to `up`.
  void DrawCircle(Vector3 center, Vector3 up, float radius, float startAngle = 0, float endAngle = 360);

  /// In the order of drawing.
  const std::vector<Line>& Lines() const { return lines_; }
  void Clear() { lines_.clear(); }

 private:
  std::vector<Line> lines_;
};

}  // namespace game
