#pragma once

#include <vector>

#include "engine/math/color.h"
#include "engine/math/vectors.h"

namespace game {

/// Flat marks on the battlefield that are drawn in one batch. Points are x and z.
class GroundMarks {
 public:
  void AddSquare(Vector2 center, float size, Color color);
  void AddBand(Vector2 from, Vector2 to, float width, Color color);
  void Clear() { marks_.clear(); }

  /// In front of everything. For a handler of `CameraEvents::PostRender`.
  void Draw() const;

 private:
  struct Mark {
    Vector3 Corners[4];
    Color Tint;
  };

  std::vector<Mark> marks_;
};

}  // namespace game
