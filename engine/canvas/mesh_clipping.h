#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "engine/graphics/mesh.h"

namespace game {

/// One side of a straight line in the xy plane.
struct HalfPlane {
  bool operator==(const HalfPlane&) const = default;

  /// Negative outside. It grows with the distance from the line.
  float Depth(Vector2 point) const { return glm::dot(Inwards, point) - Offset; }

  Vector2 Inwards{0};
  float Offset = 0;
};

/// Cuts the triangles from `firstIndex` on, and keeps what is inside. The mesh has only positions, colours and
/// `Uv0`. `scratch` only saves allocations.
void ClipTriangles(MeshData* mesh, size_t firstIndex, const HalfPlane& inside, std::vector<uint32_t>* scratch);

}  // namespace game
