/*
 * Cuts triangles along a straight line and rewrites the index list from a given index on, while
 * new corners are appended to the vertices. Vertices outside stay in their lists, and only the
 * indices stop naming them.
 */
#include "engine/canvas/mesh_clipping.h"

#include <cmath>

namespace game {
namespace {

/// Returns the index of the new vertex.
uint32_t AddVertexBetween(MeshData* mesh, uint32_t from, uint32_t to, float t) {
  const auto append = [&](auto& list) { list.push_back(list[from] + (list[to] - list[from]) * t); };
  append(mesh->Positions);
  append(mesh->Uv0);
  const Color32 a = mesh->Colors[from], b = mesh->Colors[to];
  const auto blend = [&](float x, float y) { return static_cast<uint8_t>(std::lround(x + (y - x) * t)); };
  mesh->Colors.push_back({blend(a.r, b.r), blend(a.g, b.g), blend(a.b, b.b), blend(a.a, b.a)});
  return static_cast<uint32_t>(mesh->Positions.size() - 1);
}

}  // namespace

void ClipTriangles(MeshData* mesh, size_t firstIndex, const HalfPlane& inside, std::vector<uint32_t>* scratch) {
  // Copied first, since the results go back to the same place and may be more than were read.
  scratch->assign(mesh->Indices.begin() + static_cast<std::ptrdiff_t>(firstIndex), mesh->Indices.end());
  mesh->Indices.resize(firstIndex);
  for (size_t first = 0; first < scratch->size(); first += 3) {
    // A triangle cut by one line has at most four corners.
    uint32_t kept[4];
    size_t count = 0;
    for (size_t corner = 0; corner < 3; ++corner) {
      const uint32_t a = (*scratch)[first + corner], b = (*scratch)[first + (corner + 1) % 3];
      const float depthA = inside.Depth(mesh->Positions[a]), depthB = inside.Depth(mesh->Positions[b]);
      // A corner exactly on the line is kept as it is, and its edges get no new vertex.
      if (depthA >= 0) kept[count++] = a;
      // Always from the inner end, so that triangles which share the edge get exactly the same point.
      if (depthA > 0 && depthB < 0) kept[count++] = AddVertexBetween(mesh, a, b, depthA / (depthA - depthB));
      if (depthA < 0 && depthB > 0) kept[count++] = AddVertexBetween(mesh, b, a, depthB / (depthB - depthA));
    }
    // Four corners give the triangles 0 1 2 and 0 2 3, and fewer than three give none.
    for (size_t i = 2; i < count; ++i) mesh->Indices.insert(mesh->Indices.end(), {kept[0], kept[i - 1], kept[i]});
  }
}

}  // namespace game
