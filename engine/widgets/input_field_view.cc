/*
 * Converts between byte offsets and points for a label's text, and adds the caret and the
 * selection to its mesh. Places go to the layout as character indices and come back as bytes.
 * Queries about points share the shift that ScrollToCaret works out from the layout and the caret,
 * and ModifyMesh moves the mesh by the same shift, so both agree on what is seen.
 */
#include "engine/widgets/input_field_view.h"

#include <algorithm>
#include <span>
#include <utility>

namespace game {
namespace {

// In ems.
constexpr float CARET_WIDTH = 0.09f;
constexpr float UNDERLINE_HEIGHT = 0.07f;
/// Letters and their outlines reach a little beyond their places.
constexpr float CUT_MARGIN = 0.12f;

/// Cuts a quad that `CanvasMesh::AddRect` could have made.
void CutQuad(std::span<CanvasVertex> corners, Vector2 min, Vector2 max) {
  // Both rectangles are taken before the loop overwrites the corners. Texture coordinates follow
  // in proportion: a quad from x 0 to 10 with u from 0.2 to 0.4, cut at 5, ends at u 0.3, so a
  // letter is cropped and not squeezed.
  const Rect quad = Rect::FromMinMax(corners[0].Position, corners[2].Position);
  const Rect uv = Rect::FromMinMax(corners[0].Uv, corners[2].Uv);
  for (CanvasVertex& corner : corners) {
    corner.Position = glm::min(glm::max(corner.Position, min), max);
    corner.Uv = uv.Min() + GetCoordinate(quad, corner.Position) * uv.Size();
  }
}

}  // namespace

void InputFieldView::SetMarks(const Marks& marks) {
  if (std::exchange(marks_, marks) != marks) SetDirty();
}

Rect InputFieldView::GetCaretRect() {
  const Rect caret = GetLabel().Layout().GetCaretRect(GetLabel().Shaped(), CaretIndex());
  const Vector2 shift = ScrollToCaret();
  return Rect::FromMinMax(caret.Min() + shift, caret.Max() + shift);
}

size_t InputFieldView::FindGap(Vector2 point) {
  const ShapedText& text = GetLabel().Shaped();
  return text.OffsetOf(GetLabel().Layout().FindCaret(text, point - ScrollToCaret()));
}

size_t InputFieldView::FindCharacter(Vector2 point) {
  const ShapedText& text = GetLabel().Shaped();
  const size_t after = text.CharacterAt(FindGap(point));
  const Rect next = after < text.Characters().size() ? GetLabel().Layout().GetCharacterRect(after) : Rect();
  // The nearest gap may be on either side of the character. If one spans x 10 to 20, a point at 17
  // finds the gap at 20, and the next character doesn't contain it, so the one before is taken.
  // FindGap has just brought shift_ up to date.
  const bool isOverNext = next.Contains({point.x - shift_.x, next.y});
  return text.OffsetOf(isOverNext || after == 0 ? after : after - 1);
}

size_t InputFieldView::FindGapInNextLine(bool isDown, float x) {
  const TextLayout& layout = GetLabel().Layout();
  const TextLayout::Line* line = &layout.FindLine(CaretIndex());
  if (line == (isDown ? &layout.Lines().back() : &layout.Lines().front())) return isDown ? GetLabel().Text().size() : 0;
  line += isDown ? 1 : -1;
  // FindGap subtracts the shift again, so the baseline needs it added.
  return FindGap({x, line->Baseline + ScrollToCaret().y});
}

size_t InputFieldView::FindEndOfLine(bool isForward) {
  const TextLayout& layout = GetLabel().Layout();
  const TextLayout::Line& line = layout.FindLine(CaretIndex());
  return GetLabel().Shaped().OffsetOf(isForward ? layout.GetLastCaret(line) : line.First);
}

bool InputFieldView::IsCaretInRightToLeftParagraph() {
  const auto& characters = GetLabel().Shaped().Characters();
  // An odd level means right to left. A caret after the last character uses that character's
  // paragraph, and empty text gives false.
  return !characters.empty() && characters[std::min(CaretIndex(), characters.size() - 1)].ParagraphLevel % 2 == 1;
}

Vector2 InputFieldView::ScrollToCaret() {
  const TextLayout& layout = GetLabel().Layout();
  const Rect box = GetRectTransform(*this).GetRect();
  const Rect caret = layout.GetCaretRect(GetLabel().Shaped(), CaretIndex());
  Rect content = caret;
  for (const TextLayout::Line& line : layout.Lines()) {
    content = Encapsulate(content, {line.Left, line.Baseline - line.Descent});
    content = Encapsulate(content, {line.Left + line.Width, line.Baseline + line.Ascent});
  }
  // Don't scroll beyond the ends of the text, but always as far as it takes to see the caret.
  const Vector2 least = glm::min(box.Max() - content.Max(), 0.0f), most = glm::max(box.Min() - content.Min(), 0.0f);
  // In a box from 0 to 100 with text from 0 to 150, the shift stays between -50 and 0. A caret at
  // 130 then forces it to -30 or less, while a caret in view leaves it as it was.
  shift_ = glm::clamp(shift_, least, most);
  shift_ = glm::min(glm::max(shift_, box.Min() - caret.Min()), box.Max() - caret.Max());
  shift_[layout.Lines().size() == 1 ? VERTICAL : HORIZONTAL] = 0;
  return shift_;
}

void InputFieldView::ModifyMesh(CanvasMesh& mesh) {
  if (!GetComponent<Label>()) return;
  const float size = GetLabel().Layout().Size();
  const Vector2 shift = ScrollToCaret();
  const Rect box = GetRectTransform(*this).GetRect();
  // The selection is added before the shift, to move with the text. The caret is added after it,
  // since GetCaretRect already includes the shift.
  AddSelection(mesh);
  for (CanvasVertex& vertex : mesh.Vertices) vertex.Position += shift;
  if (marks_.ShowsCaret) {
    const Rect caret = GetCaretRect();
    // Spaces at the end of a wrapped line may lie outside the box.
    const float x = std::min(std::max(caret.x, box.x), box.Max().x), width = CARET_WIDTH * size;
    mesh.AddRect({x - width / 2, caret.y, width, caret.height}, ToColor32(GetLabel().GetColor()));
  }

  const bool scrollsVertically = GetLabel().Layout().Lines().size() > 1;
  const Vector2 margin(CUT_MARGIN * size, scrollsVertically ? 0 : size);
  for (size_t i = 0; i + 4 <= mesh.Vertices.size(); i += 4) {
    CutQuad(std::span(mesh.Vertices).subspan(i, 4), box.Min() - margin, box.Max() + margin);
  }
}

void InputFieldView::AddSelection(CanvasMesh& mesh) {
  const ShapedText& text = GetLabel().Shaped();
  const TextLayout& layout = GetLabel().Layout();
  const Color32 color = ToColor32(marks_.IsComposition ? GetLabel().GetColor() : marks_.SelectionColor);
  const auto textIndices = static_cast<std::ptrdiff_t>(mesh.Indices.size());
  for (size_t i = text.CharacterAt(marks_.Start), end = text.CharacterAt(marks_.End); i < end; ++i) {
    Rect rect = layout.GetCharacterRect(i);
    if (marks_.IsComposition) rect.height = UNDERLINE_HEIGHT * layout.Size();
    mesh.AddRect(rect, color);
  }
  // It lies behind the text.
  std::rotate(mesh.Indices.begin(), mesh.Indices.begin() + textIndices, mesh.Indices.end());
}

}  // namespace game
