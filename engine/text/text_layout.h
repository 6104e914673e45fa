#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <vector>

#include "engine/math/rect.h"
#include "engine/text/shaped_text.h"

namespace game {

/// Its value is a column (left, centre, right, justified) plus 4 times a row. The last three rows put something at the
/// middle of the box: the first line's baseline, the middle of what is really drawn, or the middle of the capitals.
// clang-format off
enum class TextAlignment : uint8_t {
  TopLeft,      Top,      TopRight,      TopJustified,
  Left,         Center,   Right,         Justified,
  BottomLeft,   Bottom,   BottomRight,   BottomJustified,
  BaselineLeft, Baseline, BaselineRight, BaselineJustified,
  MidlineLeft,  Midline,  MidlineRight,  MidlineJustified,
  CaplineLeft,  Capline,  CaplineRight,  CaplineJustified,
};
// clang-format on
constexpr const char* EnumNames(TextAlignment) {
  return "TopLeft Top TopRight TopJustified Left Center Right Justified BottomLeft Bottom BottomRight BottomJustified "
         "BaselineLeft Baseline BaselineRight BaselineJustified MidlineLeft Midline MidlineRight MidlineJustified "
         "CaplineLeft Capline CaplineRight CaplineJustified";
}

/// What becomes of text that doesn't fit: it sticks out, or it is cut with or without "…". The first line always stays.
enum class TextOverflow : uint8_t { Overflow, Ellipsis, Truncate };
constexpr const char* EnumNames(TextOverflow) { return "Overflow Ellipsis Truncate"; }

/// Where a text goes, and how.
struct TextFrame {
  bool operator==(const TextFrame&) const = default;

  Rect Box;
  float Size = 20;
  /// If it is above 0, the text shrinks down to this size in order to fit.
  float MinSize = 0;
  TextAlignment Align = TextAlignment::Center;
  /// A box without width doesn't wrap.
  bool Wraps = true;
  TextOverflow Overflow = TextOverflow::Overflow;
  /// Multiplies the distance between lines.
  float LineSpacing = 1;
};

/// The places of a text's characters in a box. y points up.
///
/// In every font, a line is 1.2 times as high as its size, with the capitals in its middle. Since letters don't fill
/// it, a box may be lower than its lines by 0.2 times the size.
class TextLayout {
 public:
  struct Line {
    size_t First = 0, End = 0;  // its characters, with the spaces and the line break at its end
    size_t InkEnd = 0;          // without those, and without the ones that are cut off
    float Left = 0, Width = 0;  // without them too, but with the ellipsis
    float Baseline = 0, Ascent = 0, Descent = 0;
    float Size = 0;  // of its largest character
    bool IsWrapped = false;
    std::optional<float> EllipsisLeft;
  };
  struct Place {
    float Left = 0, Width = 0;
    uint32_t LineIndex = 0;
    bool IsShown = false;
  };

  /// Replaces what it holds, and keeps its memory. The other functions must be given the same text.
  void Arrange(const ShapedText& text, const TextFrame& frame);
  /// The room that the whole text takes at the frame's full size. Of the box, only the width counts.
  static Vector2 Measure(const ShapedText& text, const TextFrame& frame);

  /// At least one, once it is arranged.
  const std::vector<Line>& Lines() const { return lines_; }
  /// One for each character.
  const std::vector<Place>& Places() const { return places_; }
  /// The size that was chosen.
  float Size() const { return size_; }
  float SizeOf(const ShapedText::Character& character) const;
  /// Whether the text sticks out of the box, or was cut.
  bool Overflows() const { return overflows_; }

  /// As wide as the character, and as high as its line. Empty if it is cut off.
  Rect GetCharacterRect(size_t character) const;

  // A caret is the index of the character that it stands before, or their count.

  const Line& FindLine(size_t caret) const;
  /// A caret after the last character of a line belongs to the next line, if there is one.
  size_t GetLastCaret(const Line& line) const;
  /// It has no width.
  Rect GetCaretRect(const ShapedText& text, size_t caret) const;
  /// The caret nearest to a point.
  size_t FindCaret(const ShapedText& text, Vector2 point) const;

 private:
  void CutLines(const ShapedText& text, const TextFrame& frame);
  void ShortenLine(const ShapedText& text, const TextFrame& frame, Line* line) const;
  void PlaceCharacters(const ShapedText& text, const TextFrame& frame, uint32_t lineIndex);
  void OrderFromLeft(const ShapedText& text, const Line& line);
  void AlignVertically(const ShapedText& text, const TextFrame& frame);
  /// The height halfway between the highest and the lowest point of the glyphs.
  float FindMiddleOfInk(const ShapedText& text) const;
  Rect GetCaretRectInLine(const ShapedText& text, const Line& line, size_t caret) const;

  std::vector<Line> lines_;
  std::vector<Place> places_;
  std::vector<uint8_t> levels_;  // of one line
  std::vector<int32_t> order_;   // its characters from left to right, counted from its first
  float size_ = 0;
  float scale_ = 1;  // of the sizes in tags
  bool overflows_ = false;
};

}  // namespace game
