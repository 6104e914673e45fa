/*
 * Checks where text ends up: how it is shaped, broken into lines, cut, aligned, shrunk and
 * searched for carets and links. The fixture keeps one source, one shaped text and one layout, and
 * Arrange replaces all three. Most tests then compare Seen, the drawn characters in their order on
 * screen, or places worked out from the widths that the fixture states. These numbers hold because
 * Arrange sets the size to 100 for every test.
 */
#include "engine/text/text_layout.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "engine/text/unicode.h"
#include "tests/engine/text/text_app.h"

namespace game {
namespace {

/// At size 100, a line is 120 high, a digit 58 wide, a Chinese character 100, a space 25 and "…" 76.
class TextLayoutTest : public testing::Test {
 protected:
  void Arrange(const std::string& source, TextFrame frame) {
    // Seen reads its characters from this copy, at the offsets that the shaped text remembers.
    source_ = source;
    frame.Size = 100;
    text_.Shape(source, {app_.LoadFont()});
    layout_.Arrange(text_, frame);
  }
  float WidthOf(const std::string& source) {
    // This replaces the fixture's text and layout, so a test has to measure before it arranges
    // what it wants to check.
    Arrange(source, {});
    return layout_.Lines()[0].Width;
  }

  /// What is drawn, from left to right, with "|" between the lines.
  std::string Seen() const {
    std::string seen;
    for (const TextLayout::Line& line : layout_.Lines()) {
      std::vector<std::pair<float, std::string>> pieces;
      if (line.EllipsisLeft) pieces.emplace_back(*line.EllipsisLeft, "…");
      // The ink ends before the spaces at the end of a line, so these don't show up in what is
      // seen.
      for (size_t i = line.First; i < line.InkEnd; ++i) {
        if (layout_.Places()[i].Width == 0) continue;
        size_t offset = text_.OffsetOf(i);
        // Only the first code point of a character is shown, so marks that belong to it are left
        // out.
        AppendUtf8(&pieces.emplace_back(layout_.Places()[i].Left, "").second, ReadCodePoint(source_, &offset));
      }
      // Sorting by the left edge turns the order of the source into the order on screen, which
      // differs for Hebrew and Arabic.
      std::ranges::sort(pieces);
      if (&line != &layout_.Lines()[0]) seen += '|';
      for (const auto& piece : pieces) seen += piece.second;
    }
    return seen;
  }

  TextApp app_;
  std::string source_;
  ShapedText text_;
  TextLayout layout_;
};

TEST_F(TextLayoutTest, BreaksAndCutsLines) {
  using enum TextOverflow;
  // For example, "12 34" is 4 * 58 + 25 = 257 wide and fits into 270, but a third word doesn't.
  // With an ellipsis, "12 3…" takes 199 + 76 = 275 of 300, and one more digit would make it 333. A
  // box that is too low still shows its first line, and one without any size leaves the line
  // unbroken in Overflow mode.
  const struct {
    const char* Source;
    Vector2 Box;
    bool Wraps;
    TextOverflow Mode;
    const char* Seen;
    bool Overflows;
  } cases[] = {
      {"", {0, 0}, true, Ellipsis, "", false},
      {"12 34 56", {270, 240}, true, Overflow, "12 34|56", false},
      {"12      34", {120, 240}, true, Overflow, "12|34", false},
      {"12\n\n34\n", {500, 360}, true, Overflow, "12||34|", false},
      {"1 2\u00A034", {240, 240}, true, Overflow, "1|2\u00A034", false},
      {"12345", {180, 240}, true, Overflow, "123|45", false},
      {"细胞治。疗", {310, 240}, true, Overflow, "细胞|治。疗", false},  // no line starts with a full stop
      {"12 34 56", {270, 200}, true, Overflow, "12 34|56", true},
      {"12 34 56", {270, 240}, false, Overflow, "12 34 56", true},
      {"12 34", {0, 0}, true, Overflow, "12 34", true},
      {"12", {120, 100}, true, Ellipsis, "12", false},
      {"12", {120, 10}, true, Ellipsis, "12", true},
      {"12 34567", {300, 120}, true, Truncate, "12", true},
      {"12 34567", {300, 120}, true, Ellipsis, "12 3…", true},
      {"12 34567", {240, 120}, false, Ellipsis, "12…", true},
      {"1\n2", {300, 120}, true, Ellipsis, "1…", true},
      {"12345\n6", {200, 240}, false, Truncate, "123|6", true},
      {"12345", {0, 0}, true, Ellipsis, "", true},
      {"a אבג 12 ד z", {2000, 120}, true, Overflow, "a ד 12 גבא z", false},
      {"אב cd!\nef!", {2000, 240}, true, Overflow, "!cd בא|ef!", false},
      {"אב גד", {200, 240}, true, Overflow, "בא|דג", false},
      {"אבגדהאבגדה", {230, 120}, false, Ellipsis, "…בא", true},
  };
  for (const auto& each : cases) {
    Arrange(each.Source, {.Box = {0, 0, each.Box.x, each.Box.y}, .Wraps = each.Wraps, .Overflow = each.Mode});
    EXPECT_EQ(Seen(), each.Seen) << each.Source;
    EXPECT_EQ(layout_.Overflows(), each.Overflows) << each.Source;
  }
}

TEST_F(TextLayoutTest, BreaksThaiBetweenItsWords) {
  const float firstWord = WidthOf("ภาษา");
  // Thai is written without spaces between words. The box has 100 to spare after the first word,
  // yet the line must end with that word.
  Arrange("ภาษาไทย", {.Box = {0, 0, firstWord + 100, 240}});
  EXPECT_EQ(Seen(), "ภาษา|ไทย");
}

TEST_F(TextLayoutTest, AnEscapedNameKeepsItsDirectionToItself) {
  // Left to itself, a name that starts in Hebrew could turn the whole line around and put "won!"
  // on its left.
  Arrange(EscapeRichText("אב") + " won!", {});
  EXPECT_EQ(Seen(), "בא won!");
  std::string reversing;
  // U+202E shows all that follows from right to left, until something ends it. Here neither the
  // name nor the words after it may be reversed.
  AppendUtf8(&reversing, 0x202E);
  Arrange(EscapeRichText(reversing + "ab") + " won!", {});
  EXPECT_EQ(Seen(), "ab won!");
}

TEST_F(TextLayoutTest, Aligns) {
  using enum TextAlignment;
  // Capitals are 72 high, so the baseline is 96 below the top of its line. "x" is 51 high.
  const float width = WidthOf("x");
  // The box reaches from 10 to 310 and from 20 to 420, so its middle is (160, 220). Center puts
  // half a capital, 36, below the middle, and MidlineLeft half an "x", 25.5. BottomRight has the
  // 120 - 96 = 24 below the baseline left over.
  const std::pair<TextAlignment, Vector2> cases[] = {
      {TopLeft, {10, 420 - 96}},      {Center, {160 - width / 2, 220 - 36}}, {BottomRight, {310 - width, 20 + 24}},
      {BaselineJustified, {10, 220}}, {MidlineLeft, {10, 220 - 25.5f}},      {CaplineRight, {310 - width, 220 - 36}},
  };
  for (const auto& [align, origin] : cases) {
    Arrange("x", {.Box = {10, 20, 300, 400}, .Align = align});
    EXPECT_NEAR(layout_.Places()[0].Left, origin.x, 0.01) << static_cast<int>(align);
    EXPECT_NEAR(layout_.Lines()[0].Baseline, origin.y, 0.6) << static_cast<int>(align);
  }

  Arrange("1 2 3 456 7", {.Box = {0, 0, 300, 400}, .Align = Justified, .LineSpacing = 1.5f});
  // The first line is "1 2 3", 224 wide, so each of its two spaces gets half of the remaining 76.
  // The "2" is then centred on 58 + 25 + 38 + 29 = 150.
  EXPECT_NEAR(layout_.GetCharacterRect(2).Center().x, 150, 0.01);
  EXPECT_NEAR(layout_.GetCharacterRect(4).Max().x, 300, 0.01);
  // The last line, "456 7", isn't stretched. The lines are 1.5 * 120 = 180 apart.
  EXPECT_NEAR(layout_.Lines()[1].Width, 4 * 58 + 25, 1);
  EXPECT_NEAR(layout_.Lines()[0].Baseline - layout_.Lines()[1].Baseline, 180, 0.01);
}

TEST_F(TextLayoutTest, ShrinksToFit) {
  // The last line needs only its size in height: two lines at 60 take 72 + 60 = 132. Sizes from
  // tags shrink in step, so the "3" counts like two digits and halving makes 116. At 40 the
  // shrinking stops, even if the text still overflows. A word is broken only if it is too wide at
  // 40 as well, as ten digits are with 232.
  const struct {
    const char* Source;
    Vector2 Box;
    float Size;
    const char* Seen;
    bool Overflows;
  } cases[] = {
      {"12", {200, 200}, 100, "12", false},      {"12", {200, 60}, 60, "12", false},
      {"1234", {116, 500}, 50, "1234", false},  // rather than breaking the word
      {"12 34", {120, 132}, 60, "12|34", false}, {"12<size=200>3</size>", {116, 500}, 50, "123", false},
      {"细胞", {100, 20}, 40, "细胞", true},     {"1234567890", {150, 110}, 50, "12345|67890", false},
  };
  for (const auto& each : cases) {
    Arrange(each.Source, {.Box = {0, 0, each.Box.x, each.Box.y}, .MinSize = 40});
    EXPECT_NEAR(layout_.Size(), each.Size, 0.1) << each.Source;
    EXPECT_EQ(Seen(), each.Seen);
    EXPECT_EQ(layout_.Overflows(), each.Overflows) << each.Source;
  }
}

TEST_F(TextLayoutTest, ShapesWithKerningJoiningAndWeight) {
  const float apart = WidthOf("A") + WidthOf("V"), kerned = WidthOf("AV");
  EXPECT_LT(kerned, apart - 3);
  // A colour tag between the letters mustn't part them, or their kerning would be lost.
  EXPECT_EQ(WidthOf("A<color=#FF0000>V"), kerned);
  EXPECT_GT(WidthOf("<b>AV"), kerned);

  // An Arabic letter has another glyph at the start, in the middle and at the end of a word.
  Arrange("ععع", {});
  const auto glyph = [&](size_t i) { return text_.GlyphsOf(text_.Characters()[i])[0].Id; };
  EXPECT_TRUE(glyph(0) != glyph(1) && glyph(1) != glyph(2) && glyph(0) != glyph(2));

  // Lam and alef are one glyph. It isn't torn apart, but a caret can stand in it.
  Arrange("لا", {.Box = {0, 0, 1, 1}});
  EXPECT_EQ(layout_.Lines().size(), 1);
  // The text runs from right to left, so later carets lie further left, and the one within the
  // glyph lies between the other two.
  EXPECT_GT(layout_.GetCaretRect(text_, 0).x, layout_.GetCaretRect(text_, 1).x);
  EXPECT_GT(layout_.GetCaretRect(text_, 1).x, layout_.GetCaretRect(text_, 2).x);
}

TEST_F(TextLayoutTest, CountsCharactersAndFindsLinks) {
  Arrange("e\u0301👨‍👩‍👧<link=a><b>12</b></link><link=b></link>\n<link><color=#FFFFFF00>3</color></link>",
          {.Box = {0, -500, 900, 500}, .Align = TextAlignment::TopLeft});
  // These are the accented "e", the family, "1", "2", the line break and "3". Accents and joined
  // emoji don't count on their own, nor do tags.
  EXPECT_EQ(text_.Characters().size(), 6);
  // A link gives its first and its last character, so "a" covers 2 and 3. The link around nothing
  // is left out.
  EXPECT_THAT(text_.Links(), testing::ElementsAre(testing::FieldsAre("a", 2, 3), testing::FieldsAre("", 5, 5)));
  // The "3" is transparent but keeps its place. The box's top is at 0, so the second line reaches
  // from -120 down to -240.
  const Rect rect = layout_.GetCharacterRect(5);
  EXPECT_LT(glm::distance(rect.Min(), {0, -240}) + glm::distance(rect.Max(), {58, -120}), 0.01);
}

TEST_F(TextLayoutTest, FindsEachCaretAgainFromItsPlace) {
  for (const char* source : {"", "one two three\n\nfour\n", "אב גד הו זח"}) {
    Arrange(source, {.Box = {0, 0, 400, 400}});
    for (size_t caret = 0; caret <= text_.Characters().size(); ++caret) {
      // The point is moved by 2 each way, as a finger seldom hits a caret exactly; the nearest one
      // must still win. The sources include no text at all, an empty line, and a line break at the
      // end with a caret after it.
      EXPECT_EQ(layout_.FindCaret(text_, layout_.GetCaretRect(text_, caret).Center() + 2.0f), caret) << source;
    }
  }
}

}  // namespace
}  // namespace game
