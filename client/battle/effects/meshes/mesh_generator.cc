#include "client/battle/effects/meshes/mesh_generator.h"

#include <numbers>
#include <numeric>

#include "engine/math/rotations.h"

namespace game {

MeshData MeshGenerator::GenerateDipyramid(Vector3 bottomPoint, Vector3 topPoint, int sides) {
  const auto onRing = [sides](int side) {
    const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(side) / static_cast<float>(sides);
    return glm::angleAxis(angle, WORLD_FORWARD) * WORLD_UP;
  };
  MeshData mesh;
  for (int side = 0; side < sides; ++side) {
    const Vector3 first = onRing(side), second = onRing(side + 1);
    mesh.Positions.insert(mesh.Positions.end(), {topPoint, first, second, bottomPoint, second, first});
    for (int half = 0; half < 2; ++half) mesh.Uv0.insert(mesh.Uv0.end(), {{0, 0, 0, 0}, {1, 0, 0, 0}, {0.5f, 1, 0, 0}});
  }
  mesh.Indices.resize(mesh.Positions.size());
  std::iota(mesh.Indices.begin(), mesh.Indices.end(), 0u);
  mesh.RecalculateNormals();
  return mesh;
}

}  // namespace game
