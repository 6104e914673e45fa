#pragma once

#include <cstdint>
#include <vector>

#include "engine/math/color.h"
#include "engine/math/rect.h"

namespace game {

struct CanvasVertex {
  Vector2 Position{0};  // in the space of the graphic's object
  Color32 Tint{255, 255, 255, 255};
  /// From 0 to 1 across the graphic's texture, or, for a glyph, across its glyph texture.
  Vector2 Uv{0};
  /// A glyph's texture holds distances: 0.5 on its outline, and more inside. Its pixels are covered from the distance
  /// `GlyphEdge` on, and an edge of 0 means no glyph. `GlyphSlope` is how fast the distance changes with `Uv`.
  float GlyphEdge = 0;
  float GlyphSlope = 0;
};

/// The triangles of one graphic.
struct CanvasMesh {
  void Clear() {
    Vertices.clear();
    Indices.clear();
  }
  /// Takes the corners in their order around it.
  void AddQuad(const CanvasVertex& a, const CanvasVertex& b, const CanvasVertex& c, const CanvasVertex& d) {
    const auto first = static_cast<uint32_t>(Vertices.size());
    Vertices.insert(Vertices.end(), {a, b, c, d});
    Indices.insert(Indices.end(), {first, first + 1, first + 2, first + 2, first + 3, first});
  }
  /// Its corners are bottom left, top left, top right, bottom right.
  void AddRect(const Rect& rect, Color32 tint, const Rect& uv = {0, 0, 1, 1}) {
    const Vector2 min = rect.Min(), max = rect.Max(), uvMin = uv.Min(), uvMax = uv.Max();
    AddQuad({min, tint, uvMin}, {{min.x, max.y}, tint, {uvMin.x, uvMax.y}}, {max, tint, uvMax},
            {{max.x, min.y}, tint, {uvMax.x, uvMin.y}});
  }

  std::vector<CanvasVertex> Vertices;
  std::vector<uint32_t> Indices;
};

/// What a canvas has to know of a mesh whenever it places it.
struct CanvasMeshSummary {
  Rect Extent;
  /// Whether any vertex has some opacity.
  bool IsVisible = false;
  bool HasGlyphs = false;
  /// Whether any vertex is no glyph's, and whether one of those has texture coordinates beyond 0 to 1.
  bool ReadsTexture = false;
  bool ReadsBeyondTexture = false;
};

/// Throws if the indices don't make triangles of the vertices.
CanvasMeshSummary Summarize(const CanvasMesh& mesh);

}  // namespace game
