#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/models/model_data.h"

namespace game {

/// One of the solids that models are made of. model.h explains the values.
struct Shape {
  enum class Kind : uint8_t { Box, Ball, Lathe, Tube, Plate };

  Kind Is = Kind::Box;
  Vector3 Size{1};              // of a box or a ball; z is also the thickness of a plate
  std::vector<Vector4> Points;  // of the others
  std::optional<float> Bevel;
  Vector2 Taper{1};
  std::optional<int> Sides;
};

/// A closed loop of points. All its points are the same at the tip of a shape.
using Ring = std::vector<Vector3>;

/// The shape as a stack of at least two rings, all with the same number of points.
std::vector<Ring> MakeRings(const Shape& shape, Detail detail);

}  // namespace game
