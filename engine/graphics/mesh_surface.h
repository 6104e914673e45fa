#pragma once

#include <cstddef>

#include "engine/math/vectors.h"

namespace game {

class Mesh;

/// A component that can tell where the vertices of its mesh are now, so that particles can start on them.
class IMeshSurface {
 public:
  /// Null if it has none.
  virtual const Mesh* SurfaceMesh() const = 0;
  /// Where a vertex of that mesh is in the world.
  virtual Vector3 VertexInWorld(size_t index) const = 0;

 protected:
  ~IMeshSurface() = default;
};

}  // namespace game
