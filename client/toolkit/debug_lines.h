#pragma once

#include <utility>
#include <vector>

#include "engine/math/color.h"
#include "engine/math/vectors.h"

namespace game {

/// Collects lines for a developer's overlay, which takes them and renders them.
class DebugLines {
 public:
  /// In the world.
  struct Line {
    Vector3 From;
    Vector3 To;
    Color Tint;
  };

  /// These two apply to all that is drawn from now on. The matrix leads from the given points into the world.
  Color Tint = WHITE;
  Matrix4 Matrix{1};

  void DrawLine(Vector3 from, Vector3 to);

  /// A circle or an arc around the rotation's forward axis. Angles are in degrees: 0 is on the rotation's up axis and
  /// 90 on its left. Throws std::invalid_argument unless the step is positive.
  void DrawCircle(Vector3 center, Quaternion rotation, float radius, float startAngle = 0, float endAngle = 360,
                  float angleStep = 5);
  /// The same in the plane that is perpendicular to `up`.
  void DrawCircle(Vector3 center, Vector3 up, float radius, float startAngle = 0, float endAngle = 360,
                  float angleStep = 5);

  /// The lines since the last call, in the order of drawing.
  std::vector<Line> Take() { return std::exchange(lines_, {}); }

 private:
  std::vector<Line> lines_;
};

}  // namespace game
