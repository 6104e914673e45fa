#pragma once

#include <cstddef>
#include <limits>
#include <optional>

#include "engine/canvas/canvas_mesh.h"
#include "engine/text/glyph_atlas.h"
#include "engine/text/text_layout.h"
#include "engine/text/text_style.h"

namespace game {

/// How a text is drawn, once it is laid out. Lengths are in ems.
struct TextPaint {
  /// Colour tags replace it and the gradient. Its opacity holds for all the rest too.
  Color Fill = WHITE;
  /// Runs across each line, and from the top of the capitals to a little below the baseline.
  std::optional<CornerColors> Gradient;
  /// Multiplies the fill, also inside colour tags.
  Color FaceColor = WHITE;
  float OutlineWidth = 0;
  Color OutlineColor;
  Vector2 ShadowOffset{0};
  Color ShadowColor;
  /// 1 turns all colours grey.
  float Desaturation = 0;
  size_t VisibleCount = std::numeric_limits<size_t>::max();
};

/// Adds a quad for the shadow of each glyph, then for each outline, then for each fill, so that no outline covers a
/// neighbour. The mesh is valid for as long as the set keeps the glyphs that are added to it.
void AddTextToMesh(const ShapedText& text, const TextLayout& layout, const TextPaint& paint, GlyphSet* glyphs,
                   CanvasMesh* mesh);

}  // namespace game
