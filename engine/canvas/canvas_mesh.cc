/*
 * Checks that the indices of a finished mesh form triangles, then reduces it to its bounds and a
 * few flags in one pass over the vertices.
 */
#include "engine/canvas/canvas_mesh.h"

#include <algorithm>
#include <stdexcept>

namespace game {

CanvasMeshSummary Summarize(const CanvasMesh& mesh) {
  const size_t count = mesh.Vertices.size();
  if (mesh.Indices.size() % 3 != 0 || std::ranges::any_of(mesh.Indices, [&](uint32_t i) { return i >= count; })) {
    throw std::logic_error("[CanvasMesh] The indices don't make triangles of the vertices.");
  }
  CanvasMeshSummary summary;
  // A mesh without indices keeps the defaults, even if it has vertices. Past this line at least
  // one index is valid, so there is a first vertex to start the bounds from.
  if (mesh.Indices.empty()) return summary;
  constexpr float REACH = 0.501f;  // from the texture's middle, with room for rounding
  Vector2 min = mesh.Vertices[0].Position, max = min;
  for (const CanvasVertex& vertex : mesh.Vertices) {
    min = glm::min(min, vertex.Position);
    max = glm::max(max, vertex.Position);
    summary.IsVisible |= vertex.Tint.a > 0;
    if (vertex.GlyphEdge != 0) {
      summary.HasGlyphs = true;
    } else {
      const Vector2 fromMiddle = glm::abs(vertex.Uv - 0.5f);
      summary.ReadsTexture = true;
      summary.ReadsBeyondTexture |= fromMiddle.x > REACH || fromMiddle.y > REACH;
    }
  }
  summary.Extent = Rect::FromMinMax(min, max);
  return summary;
}

}  // namespace game
