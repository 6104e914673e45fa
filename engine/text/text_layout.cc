/*
 * Places shaped characters in a box. `Arrange` chooses a size by breaking the text at several
 * sizes, breaks it once more at the chosen one, cuts what doesn't fit, places each line's
 * characters from left to right and at last shifts the lines vertically. Until that last step,
 * baselines count from the top of the first line at 0 and fall below it, and the height checks
 * depend on this. The caret functions read the lines and places that `Arrange` left behind.
 */
#include "engine/text/text_layout.h"

#include <unicode/ubidi.h>

#include <algorithm>
#include <cmath>
#include <limits>
#include <numeric>

namespace game {
namespace {

using TextLine = TextLayout::Line;

constexpr float LINE_HEIGHT = 1.2f;
/// A box that was made as wide as its text may be narrower by a rounding error.
constexpr float FIT_TOLERANCE = 0.01f;
// Both the smallest font size and the gap at which the search for a size stops.
constexpr float SIZE_PRECISION = 0.05f;
constexpr float NO_LIMIT = std::numeric_limits<float>::infinity();

// The order of both enums must follow `TextAlignment`. `BottomRight` is 10, so its column is 10 %
// 4 = 2 and its row 10 / 4 = 2. The first three columns also serve as numbers when a line is
// placed.
enum TextColumn { LEFT_COLUMN, CENTER_COLUMN, RIGHT_COLUMN, JUSTIFIED_COLUMN };
enum TextRow { TOP_ROW, MIDDLE_ROW, BOTTOM_ROW, BASELINE_ROW, MIDLINE_ROW, CAPLINE_ROW };

// Never 0, so it is fit to divide by. The comparison is written so that NaN ends up at the
// smallest size.
float ClampFontSize(float size) { return size > SIZE_PRECISION ? std::min(size, MAX_FONT_SIZE) : SIZE_PRECISION; }

// A size from a tag shrinks along with the text: with a frame size of 20 and a chosen size of 10,
// a tag's 30 becomes 15.
float GetCharacterSize(const ShapedText::Character& character, float size, float scale) {
  return character.Style.Size > 0 ? character.Style.Size * scale : size;
}

// Works only while the first line's top is at 0. A single line of size 20 is 24 high, but the 4
// that its letters don't fill are taken off, so it fits a box of height 20.
bool FitsHeight(const TextLine& lastLine, const TextFrame& frame) {
  return lastLine.Descent - lastLine.Baseline - (LINE_HEIGHT - 1) * lastLine.Size <= frame.Box.height + FIT_TOLERANCE;
}

bool FitsWidth(float width, const TextFrame& frame) { return width <= frame.Box.width + FIT_TOLERANCE; }

/// Breaks a text into lines at one size. The top of the first line is at 0.
class LineBreaker {
 public:
  LineBreaker(const ShapedText& text, const TextFrame& frame, float size)
      : text_(text), frame_(frame), size_(size), scale_(size / ClampFontSize(frame.Size)) {}

  /// Returns false after the last line. An empty text has one line, and another follows a line break at the end.
  bool Next() {
    if (isDone_) return false;
    const TextLine previous = line_;
    line_ = {};
    line_.First = previous.End;
    FindEnd();
    const auto& characters = text_.Characters();
    // "a\n" gives a line with both characters and then an empty one at 2, which ends the loop. For
    // an empty text, the second test spares `back()` from being called.
    isDone_ = line_.End == characters.size() && (line_.End == line_.First || !characters.back().IsLineBreak);

    // Spaces at the end don't count towards the width. A line of nothing but spaces has no ink at
    // all.
    line_.InkEnd = line_.End;
    while (line_.InkEnd > line_.First && characters[line_.InkEnd - 1].IsSpace) --line_.InkEnd;
    for (size_t i = line_.First; i < line_.InkEnd; ++i) {
      line_.Width += WidthOf(i);
      line_.Size = std::max(line_.Size, GetCharacterSize(characters[i], size_, scale_));
    }
    // A blank line still needs a height.
    if (line_.Size == 0) line_.Size = size_;
    // Leaves equal room above the capitals and below the baseline. At size 20 with capitals of 0.7
    // em, the ascent is 19 and the descent 5, and 19 - 14 is 5 too.
    line_.Ascent = line_.Size * (LINE_HEIGHT + text_.CapHeight()) / 2;
    line_.Descent = line_.Size * LINE_HEIGHT - line_.Ascent;
    // Only the first line starts at 0, since each line that has a successor takes at least one
    // character. With the numbers above and a spacing of 1, the baselines are -19 and -43.
    line_.Baseline =
        line_.First == 0 ? -line_.Ascent : previous.Baseline - (previous.Descent + line_.Ascent) * frame_.LineSpacing;
    return true;
  }

  const TextLine& Line() const { return line_; }
  bool HasBrokenWord() const { return hasBrokenWord_; }

 private:
  float WidthOf(size_t i) const {
    return text_.Characters()[i].Advance * GetCharacterSize(text_.Characters()[i], size_, scale_);
  }

  // Takes characters until one sticks out, then goes back to the last word start, or to the last
  // glyph start if the line holds a single word. With room for three characters of width 1, "ab
  // cd" breaks before "c", and "abcd" before "d".
  void FindEnd() {
    const auto& characters = text_.Characters();
    const bool wraps = frame_.Wraps && frame_.Box.width > 0;
    size_t wordStart = line_.First, glyphStart = line_.First;
    float width = 0;
    for (size_t i = line_.First; i < characters.size(); ++i) {
      const ShapedText::Character& character = characters[i];
      if (character.IsLineBreak) {
        line_.End = i + 1;
        return;
      }
      if (!character.IsJoined) glyphStart = i;
      if (!character.IsJoined && character.CanStartLine) wordStart = i;
      width += WidthOf(i);
      // Spaces may hang over the edge. The last condition keeps at least one glyph on the line,
      // however narrow the box is, and without it the breaker would never advance.
      if (wraps && !character.IsSpace && !FitsWidth(width, frame_) && glyphStart > line_.First) {
        // Once set, this stays set for the lines that follow.
        hasBrokenWord_ |= wordStart == line_.First;
        line_.End = wordStart == line_.First ? glyphStart : wordStart;
        line_.IsWrapped = true;
        return;
      }
    }
    line_.End = characters.size();
  }

  const ShapedText& text_;
  const TextFrame& frame_;
  float size_, scale_;
  TextLine line_;
  bool isDone_ = false;
  bool hasBrokenWord_ = false;
};

bool FitsAtSize(const ShapedText& text, const TextFrame& frame, float size, bool mayBreakWords) {
  for (LineBreaker lines(text, frame, size); lines.Next();) {
    const TextLine& line = lines.Line();
    if (lines.HasBrokenWord() && !mayBreakWords) return false;
    // Lines without ink are passed over, so blank lines at the end don't make the text shrink.
    if (line.InkEnd > line.First && !(FitsWidth(line.Width, frame) && FitsHeight(line, frame))) return false;
  }
  return true;
}

/// The largest size at which the text fits, with whole words if that is possible.
float ChooseFontSize(const ShapedText& text, const TextFrame& frame) {
  float tooLarge = ClampFontSize(frame.Size);
  // Without a usable smaller size there is nothing to search for.
  if (!(frame.MinSize > 0 && frame.MinSize < tooLarge)) return tooLarge;
  float fitting = frame.MinSize;
  // If whole words don't fit even at the smallest size, broken ones are accepted at the larger
  // sizes as well.
  const bool mayBreakWords = !FitsAtSize(text, frame, fitting, false);
  if (FitsAtSize(text, frame, tooLarge, mayBreakWords)) return tooLarge;
  // Halves the range and keeps a size that fits at its lower end. Between 10 and 20 this takes 8
  // rounds. If nothing fits, the result is `MinSize`, and `Arrange` reports the overflow.
  while (tooLarge - fitting > SIZE_PRECISION) {
    const float size = (fitting + tooLarge) / 2;
    (FitsAtSize(text, frame, size, mayBreakWords) ? fitting : tooLarge) = size;
  }
  return fitting;
}

}  // namespace

Vector2 TextLayout::Measure(const ShapedText& text, const TextFrame& frame) {
  Vector2 size(0);
  // The breaker would give an empty text one line, and with it a height.
  if (text.Characters().empty()) return size;
  for (LineBreaker lines(text, frame, ClampFontSize(frame.Size)); lines.Next();) {
    size = glm::max(size, {lines.Line().Width, lines.Line().Descent - lines.Line().Baseline});
  }
  return size;
}

void TextLayout::Arrange(const ShapedText& text, const TextFrame& frame) {
  size_ = ChooseFontSize(text, frame);
  scale_ = size_ / ClampFontSize(frame.Size);
  lines_.clear();
  overflows_ = text.IsCut();
  LineBreaker lines(text, frame, size_);
  while (lines.Next()) {
    const Line& line = lines_.emplace_back(lines.Line());
    overflows_ |= line.InkEnd > line.First && !(FitsWidth(line.Width, frame) && FitsHeight(line, frame));
  }
  // This must come before the places, which are made from the final ends of the lines.
  if (overflows_ && frame.Overflow != TextOverflow::Overflow) CutLines(text, frame);

  // Characters that were cut off belong to no line, so they keep `IsShown` at false.
  places_.assign(text.Characters().size(), {});
  for (uint32_t i = 0; i < lines_.size(); ++i) PlaceCharacters(text, frame, i);
  AlignVertically(text, frame);
}

float TextLayout::SizeOf(const ShapedText::Character& character) const {
  return GetCharacterSize(character, size_, scale_);
}

void TextLayout::CutLines(const ShapedText& text, const TextFrame& frame) {
  // The search starts at the second line, so the first stays even if it is too high.
  const auto firstCut =
      std::find_if(lines_.begin() + 1, lines_.end(), [&](const Line& line) { return !FitsHeight(line, frame); });
  // Losing blank lines alone calls for no ellipsis.
  const bool losesText =
      text.IsCut() || std::any_of(firstCut, lines_.end(), [](const Line& line) { return line.InkEnd > line.First; });
  lines_.erase(firstCut, lines_.end());
  for (Line& line : lines_) {
    // The last line gets an ellipsis even if it fits, because text after it is gone. Other lines
    // are shortened only if they are too wide.
    const bool needsEllipsis = &line == &lines_.back() && losesText && frame.Overflow == TextOverflow::Ellipsis;
    if (needsEllipsis || !FitsWidth(line.Width, frame)) ShortenLine(text, frame, &line);
  }
}

void TextLayout::ShortenLine(const ShapedText& text, const TextFrame& frame, Line* line) const {
  const auto& characters = text.Characters();
  const float ellipsisWidth = text.Ellipsis().Advance * line->Size;
  const bool hasEllipsis = frame.Overflow == TextOverflow::Ellipsis && FitsWidth(ellipsisWidth, frame);
  // The last line takes as much of the next word as fits.
  const size_t end = line == &lines_.back() ? characters.size() : line->End;
  // Starting with the ellipsis reserves its room. In a box of width 7, with everything 1 wide,
  // "Hello big" becomes "Hello…": the space would fit, but "b" would not.
  float width = line->Width = hasEllipsis ? ellipsisWidth : 0;
  line->InkEnd = line->First;
  for (size_t i = line->First; i < end && !characters[i].IsLineBreak; ++i) {
    width += characters[i].Advance * SizeOf(characters[i]);
    if (!FitsWidth(width, frame)) break;
    // The line may not end in a space or in the middle of a joined glyph. The width so far still
    // counts if a later character is taken.
    if (characters[i].IsSpace || (i + 1 < end && characters[i + 1].IsJoined)) continue;
    line->InkEnd = i + 1;
    line->Width = width;
  }
  line->End = line->InkEnd;
  // Keeps a justified line from being stretched after it was cut.
  line->IsWrapped = false;
  // Only marks that there is an ellipsis. `PlaceCharacters` replaces the 0 with its place.
  if (hasEllipsis) line->EllipsisLeft = 0;
}

void TextLayout::OrderFromLeft(const ShapedText& text, const Line& line) {
  levels_.clear();
  for (size_t i = line.First; i < line.End; ++i) {
    // Spaces at the end follow the paragraph, not the word before them, so that they stand at the
    // line's outer end.
    levels_.push_back(i < line.InkEnd ? text.Characters()[i].Level : text.Characters()[i].ParagraphLevel);
  }
  order_.resize(levels_.size());
  std::iota(order_.begin(), order_.end(), 0);
  // Afterwards `order_` holds, from left to right, indices within the line: levels 0, 1, 1, 0 give
  // 0, 2, 1, 3.
  ubidi_reorderVisual(levels_.data(), static_cast<int32_t>(levels_.size()), order_.data());
}

void TextLayout::PlaceCharacters(const ShapedText& text, const TextFrame& frame, uint32_t lineIndex) {
  Line& line = lines_[lineIndex];
  const auto& characters = text.Characters();
  // An empty line after the last character has no direction to read and counts as left to right.
  const bool isRightToLeft = line.First < characters.size() && characters[line.First].ParagraphLevel % 2 == 1;
  int column = static_cast<int>(frame.Align) % 4;
  float stretch = 0;
  if (column == JUSTIFIED_COLUMN) {
    column = isRightToLeft ? RIGHT_COLUMN : LEFT_COLUMN;
    const auto ink = std::span(characters).subspan(line.First, line.InkEnd - line.First);
    const auto spaces = std::ranges::count_if(ink, &ShapedText::Character::IsSpace);
    // The last line of a paragraph isn't wrapped and keeps its width. Otherwise the spaces share
    // what is left: 12 over 3 spaces widens each by 4.
    if (line.IsWrapped && spaces > 0) {
      stretch = (frame.Box.width - line.Width) / static_cast<float>(spaces);
      line.Width = frame.Box.width;
    }
  }
  // The column counts halves of the free room: none for left, one for centre, two for right. Text
  // wider than the box makes this negative, so centred text sticks out on both sides.
  line.Left = frame.Box.x + (frame.Box.width - line.Width) * static_cast<float>(column) / 2;

  // The ellipsis and the spaces at the line's end come first if it runs from right to left.
  float x = line.Left;
  if (line.EllipsisLeft) {
    const float width = text.Ellipsis().Advance * line.Size;
    line.EllipsisLeft = isRightToLeft ? line.Left : line.Left + line.Width - width;
    if (isRightToLeft) x += width;
  }
  for (size_t i = line.First; i < line.End; ++i) {
    const float width = characters[i].Advance * SizeOf(characters[i]);
    places_[i] = {0, width + (characters[i].IsSpace && i < line.InkEnd ? stretch : 0), lineIndex, true};
    // The spaces hang out to the left, so that the ink still begins where it should.
    if (isRightToLeft && i >= line.InkEnd) x -= width;
  }
  OrderFromLeft(text, line);
  for (const int32_t index : order_) {
    Place& place = places_[line.First + static_cast<size_t>(index)];
    place.Left = x;
    x += place.Width;
  }
}

void TextLayout::AlignVertically(const ShapedText& text, const TextFrame& frame) {
  const Line &first = lines_.front(), &last = lines_.back();
  // `bottom` is the negative height of the text, as the top is still at 0. For a height of 24 in a
  // box from 0 to 100, the middle row shifts by 50 + 12 = 62, and the text spans 38 to 62.
  const float bottom = last.Baseline - last.Descent, middle = frame.Box.Center().y;
  float shift = 0;
  switch (static_cast<int>(frame.Align) / 4) {
    case TOP_ROW:
      shift = frame.Box.Max().y;
      break;
    case MIDDLE_ROW:
      shift = middle - bottom / 2;
      break;
    case BOTTOM_ROW:
      shift = frame.Box.y - bottom;
      break;
    case BASELINE_ROW:
      shift = middle - first.Baseline;
      break;
    case MIDLINE_ROW:
      shift = middle - FindMiddleOfInk(text);
      break;
    case CAPLINE_ROW:
      // Halfway between the top of the first line's capitals and the last baseline.
      shift = middle - (first.Baseline + first.Size * text.CapHeight() + last.Baseline) / 2;
      break;
  }
  for (Line& line : lines_) line.Baseline += shift;
}

float TextLayout::FindMiddleOfInk(const ShapedText& text) const {
  float low = NO_LIMIT, high = -NO_LIMIT;
  for (const Line& line : lines_) {
    for (size_t i = line.First; i < line.InkEnd; ++i) {
      const ShapedText::Character& character = text.Characters()[i];
      for (const ShapedText::Glyph& glyph : text.GlyphsOf(character)) {
        const Rect ink = character.Face ? character.Face->GetInk(glyph.Id) : Rect();
        // Glyphs that draw nothing, such as a space, must not widen the range.
        if (ink.height <= 0) continue;
        const float bottom = line.Baseline + (glyph.Offset.y + ink.y) * SizeOf(character);
        low = std::min(low, bottom);
        high = std::max(high, bottom + ink.height * SizeOf(character));
      }
    }
  }
  // Without any ink, `low` is still above `high`, and the middle of the lines is used instead.
  return low < high ? (low + high) / 2 : (lines_.back().Baseline - lines_.back().Descent) / 2;
}

Rect TextLayout::GetCharacterRect(size_t character) const {
  // Throws if there is no such character, which includes the caret after the last one.
  const Place& place = places_.at(character);
  if (!place.IsShown) return {};
  const Line& line = lines_[place.LineIndex];
  return {place.Left, line.Baseline - line.Descent, place.Width, line.Ascent + line.Descent};
}

// Finds the last line that starts at or before the caret. With lines starting at 0 and 6, caret 5
// is in the first and 6 in the second. The first line starts at 0, so there is always one to step
// back to.
const TextLayout::Line& TextLayout::FindLine(size_t caret) const {
  return *std::prev(std::ranges::upper_bound(lines_, caret, {}, &Line::First));
}

// Compares addresses, so the line must be one of `Lines()` and not a copy. For lines of 0 to 6 and
// 6 to 11, the last carets are 5 and 11.
size_t TextLayout::GetLastCaret(const Line& line) const {
  return &FindLine(line.End) == &line ? line.End : line.End - 1;
}

Rect TextLayout::GetCaretRect(const ShapedText& text, size_t caret) const {
  const Line& line = FindLine(caret);
  // A caret within text that was cut off is shown at the end of what remains.
  return GetCaretRectInLine(text, line, std::min(caret, line.End));
}

Rect TextLayout::GetCaretRectInLine(const ShapedText& text, const Line& line, size_t caret) const {
  Rect rect{line.Left, line.Baseline - line.Descent, 0, line.Ascent + line.Descent};
  if (line.End == line.First) return rect;
  // It follows the character before it, since that is where typing goes on.
  const bool isAtStart = caret == line.First;
  const size_t neighbour = isAtStart ? caret : caret - 1;
  const Place& place = places_[neighbour];
  // At the start of a line the caret stands at the near edge of the character in reading order,
  // otherwise at the far edge. That is the right edge for the start of right-to-left text and for
  // the end of left-to-right text.
  rect.x = place.Left + (isAtStart == text.Characters()[neighbour].IsRightToLeft() ? place.Width : 0);
  return rect;
}

size_t TextLayout::FindCaret(const ShapedText& text, Vector2 point) const {
  // Takes the first line whose bottom isn't above the point. The search leaves out the last line,
  // so a point below the text falls to it.
  const auto line = std::find_if(lines_.begin(), lines_.end() - 1,
                                 [&](const Line& each) { return point.y >= each.Baseline - each.Descent; });
  const size_t last = GetLastCaret(*line);
  const auto distance = [&](size_t caret) { return std::abs(GetCaretRectInLine(text, *line, caret).x - point.x); };
  size_t nearest = line->First;
  for (size_t caret = line->First + 1; caret <= last; ++caret) {
    // Each caret is tried, since in mixed directions their places don't rise steadily. Of two at
    // the same distance, the later one wins.
    if (distance(caret) <= distance(nearest)) nearest = caret;
  }
  return nearest;
}

}  // namespace game
