#pragma once

#include <cstdint>
#include <vector>

#include "engine/math/bounds.h"

namespace game {

/// Works out how much ambient light reaches the points of a model, with short rays through a grid of cubes.
class Occlusion {
 public:
  /// A model whose lowest point is near y = 0 stands on a floor, which takes light too.
  explicit Occlusion(const Bounds& bounds);

  void AddTriangle(Vector3 a, Vector3 b, Vector3 c);
  /// From 0.2 in a hole to 1 in the open.
  float GetLight(Vector3 position, Vector3 normal) const;

 private:
  Vector3 ToGrid(Vector3 position) const { return (position - origin_) / cubeSize_; }
  size_t GetIndex(Vector3 inGrid) const;

  float cubeSize_;
  Vector3 origin_;
  glm::uvec3 counts_;
  std::vector<uint8_t> isFilled_;  // in layers from the bottom
  std::vector<Vector3> rays_;
};

}  // namespace game
