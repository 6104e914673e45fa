#include "engine/text/text_mesh.h"

#include <algorithm>

#include "engine/text/distance_field.h"

namespace game {
namespace {

// In canvas units.
constexpr float MIN_OUTLINE_WIDTH = 1.5f;
constexpr float ROOM_FOR_SOFT_EDGE = 1;

/// In ems. The rest of the field is needed for the soft edge.
constexpr float MAX_GLYPH_GROWTH = FIELD_REACH - 0.04f;

constexpr float FIELD_PER_EM = 0.5f / FIELD_REACH;
/// How far below the baseline a gradient ends, in ems.
constexpr float GRADIENT_DEPTH = 0.15f;

enum class TextLayer { Shadow, Outline, Fill };

class TextMesher {
 public:
  TextMesher(const ShapedText& text, const TextLayout& layout, const TextPaint& paint, GlyphSet* glyphs,
             CanvasMesh* mesh)
      : text_(text), layout_(layout), paint_(paint), glyphs_(*glyphs), mesh_(*mesh) {}

  void AddLayer(TextLayer layer) {
    layer_ = layer;
    const auto& characters = text_.Characters();
    for (const TextLayout::Line& line : layout_.Lines()) {
      line_ = &line;
      for (size_t i = line.First; i < std::min(line.InkEnd, paint_.VisibleCount); ++i) {
        const ShapedText::Character& character = characters[i];
        AddCharacter(character, character.Style.Tint, layout_.Places()[i].Left, layout_.SizeOf(character));
      }
      if (line.EllipsisLeft && paint_.VisibleCount > line.InkEnd) {
        const auto tint = line.InkEnd > line.First ? characters[line.InkEnd - 1].Style.Tint : std::nullopt;
        AddCharacter(text_.Ellipsis(), tint, *line.EllipsisLeft, line.Size);
      }
    }
  }

 private:
  void AddCharacter(const ShapedText::Character& character, std::optional<Color32> tint, float left, float size) {
    if (character.IsSpace || !character.Face || (tint && tint->a == 0)) return;
    float growth = character.Thickening;
    if (layer_ != TextLayer::Fill && paint_.OutlineWidth > 0) {
      growth += std::max(paint_.OutlineWidth, MIN_OUTLINE_WIDTH / size);
    }
    growth = std::min(growth, MAX_GLYPH_GROWTH);
    const Vector2 shift = layer_ == TextLayer::Shadow ? paint_.ShadowOffset : Vector2(0);

    for (const ShapedText::Glyph& placed : text_.GlyphsOf(character)) {
      const GlyphAtlas::Glyph* glyph = glyphs_.Add(*character.Face, placed.Id, character.IsAscii);
      if (!glyph || glyph->Ink.width <= 0) continue;
      const float margin = std::min(growth + ROOM_FOR_SOFT_EDGE / size, FIELD_REACH);
      const Vector2 min = glyph->Ink.Min() - margin, max = glyph->Ink.Max() + margin;
      const auto corner = [&](Vector2 point) {
        const Vector2 position = Vector2(left, line_->Baseline) + (point + placed.Offset + shift) * size;
        return CanvasVertex{position, GetColor(tint, position, size),
                            glyph->Uv.Min() + GetCoordinate(glyph->Area, point) * glyph->Uv.Size(),
                            0.5f - growth * FIELD_PER_EM, glyph->Area.width / glyph->Uv.width * FIELD_PER_EM};
      };
      mesh_.AddQuad(corner(min), corner({min.x, max.y}), corner(max), corner({max.x, min.y}));
    }
  }

  Color32 GetColor(std::optional<Color32> tint, Vector2 position, float size) const {
    const Color opacity{1, 1, 1, paint_.Fill.a};
    Color color = tint ? ToColor(*tint) * opacity : paint_.Fill;
    if (layer_ != TextLayer::Fill) {
      color = (layer_ == TextLayer::Shadow ? paint_.ShadowColor : paint_.OutlineColor) * Color{1, 1, 1, color.a};
    } else {
      color = color * paint_.FaceColor;
      if (paint_.Gradient && !tint) {
        const Rect letters{line_->Left, line_->Baseline - GRADIENT_DEPTH * size, line_->Width,
                           (text_.CapHeight() + GRADIENT_DEPTH) * size};
        color = color * paint_.Gradient->At(GetCoordinate(letters, position));
      }
    }
    return ToColor32(paint_.Desaturation > 0 ? Lerp(color, Luminance(color), paint_.Desaturation) : color);
  }

  const ShapedText& text_;
  const TextLayout& layout_;
  const TextPaint& paint_;
  GlyphSet& glyphs_;
  CanvasMesh& mesh_;
  TextLayer layer_ = TextLayer::Fill;
  const TextLayout::Line* line_ = nullptr;
};

}  // namespace

void AddTextToMesh(const ShapedText& text, const TextLayout& layout, const TextPaint& paint, GlyphSet* glyphs,
                   CanvasMesh* mesh) {
  TextMesher mesher(text, layout, paint, glyphs, mesh);
  if (paint.ShadowOffset != Vector2(0) && paint.ShadowColor.a > 0) mesher.AddLayer(TextLayer::Shadow);
  if (paint.OutlineWidth > 0 && paint.OutlineColor.a > 0) mesher.AddLayer(TextLayer::Outline);
  mesher.AddLayer(TextLayer::Fill);
}

}  // namespace game
