/*
 * Gives labels texts that are far too long, malformed or random, and checks that what comes out
 * stays finite and bounded. Tests of single labels change one label again and again and pass it to
 * ExpectHarmless, which asks for its mesh, its preferred size and its carets. The last two tests
 * fill the glyph atlas instead, by a flood of characters and by a long scroll, and compare
 * pictures from before and after.
 */
#include <gmock/gmock.h>

#include <cmath>
#include <iterator>
#include <limits>
#include <random>
#include <string>

#include "engine/text/unicode.h"
#include "tests/engine/text/text_app.h"

namespace game {
namespace {

// The code points follow each other from the first on: 0x5000 with a count of 30 gives U+5000 to
// U+501D.
std::string EncodeCodePoints(char32_t first, int count = 1) {
  std::string text;
  for (int i = 0; i < count; ++i) AppendUtf8(&text, first++);
  return text;
}

/// Asks the label for all that can be asked, and checks that the answers are bounded.
void ExpectHarmless(Label& label) {
  const CanvasMesh& mesh = label.GetMesh();
  ASSERT_LE(mesh.Vertices.size(), 3 * 4 * 3 * MAX_TEXT_LENGTH);  // layers, corners, and glyphs of a code point
  for (const CanvasVertex& vertex : mesh.Vertices) {
    // One infinity or NaN among the four makes the sum infinite or NaN too, so a single check
    // covers them all.
    ASSERT_TRUE(std::isfinite(vertex.Position.x + vertex.Position.y + vertex.Uv.x + vertex.Uv.y));
  }
  ASSERT_TRUE(std::isfinite(label.PreferredWidth() + label.PreferredHeight()));
  const size_t count = label.CharacterCount();
  // There is one more caret than there are characters, so the count itself is a valid caret. In an
  // empty label all three are 0.
  for (const size_t caret : {size_t{0}, count / 2, count}) {
    const Rect rect = label.Layout().GetCaretRect(label.Shaped(), caret);
    // The caret found needn't be the one asked for, as places can coincide in a tiny box. It only
    // has to be in range.
    ASSERT_LE(label.Layout().FindCaret(label.Shaped(), rect.Center()), count);
  }
}

TEST(HostileTextTest, HugeTextsAreCut) {
  TextApp app;
  Label& label = app.AddLabel("");
  label.SetMinFontSize(4);
  // Besides plain length, these try line breaks, bytes that aren't UTF-8, tags that are opened and
  // not closed, one huge link name, and flags cut in half. The last nests a right-to-left override
  // (U+202E) and isolate (U+2067) 20,000 times without ending them.
  for (const std::string& text :
       {RepeatText("W", 100'000), RepeatText("a ", 50'000), RepeatText("\n", 100'000), RepeatText("\xFF", 100'000),
        RepeatText("<", 100'000), RepeatText("<b><size=1e30><link>x", 20'000), RepeatText("<link>", 100'000),
        "<link=" + RepeatText("x", 100'000) + ">", RepeatText("ภาษา", 25'000), RepeatText("🇩", 100'000),
        RepeatText(EncodeCodePoints(0x202E) + "a(" + EncodeCodePoints(0x2067) + "א", 20'000)}) {
    SCOPED_TRACE(text.substr(0, 20));
    label.SetText(text);
    EXPECT_LE(label.CharacterCount(), MAX_TEXT_LENGTH);
    // Even with the leave to shrink to size 4, none of these fits its box of 200 by 100.
    EXPECT_TRUE(label.Overflows());
    ExpectHarmless(label);
  }
}

TEST(HostileTextTest, PilesOfMarksStayNearTheirLine) {
  TextApp app;
  Label& label = app.AddLabel("a" + RepeatText("\u0301\u0323\u200D", 3000) + "b ก" + RepeatText("\u0E49", 3000));
  // The marks belong to the character before them, which leaves "a", "b", the space and "ก".
  EXPECT_EQ(label.CharacterCount(), 4);
  // Fewer than 80 vertices are fewer than 20 quads, for 12,000 marks and joiners: most of them
  // must be dropped.
  EXPECT_LT(label.GetMesh().Vertices.size(), 4 * 20);
  for (const CanvasVertex& vertex : label.GetMesh().Vertices) EXPECT_LT(std::abs(vertex.Position.y), 30);
}

// With --gtest_shuffle and --gtest_repeat, each round tries other texts.
TEST(HostileTextTest, RandomTextsInRandomBoxesHarmNothing) {
  const char* const pieces[] = {"<b>", "</b>", "<size=", "<color=#", "<link",  "</link>", "<lt>",
                                ">",   "<",    "1e30",   "FF00FF",   "12",     " ",       "\n",
                                "\r",  "\t",   "fi",     "لا",       "क्षि",    "אב",      "细",
                                "ำ",   "😀",    "\u0301", "\u200D",   "\u00AD", "(",       ")"};
  const float numbers[] = {0, -5, 0.001f, 1, 12, 20, 50, 300, 1e9f};
  // Without shuffling the seed is 0, so an ordinary run tries the same texts each time.
  std::mt19937 random(GTEST_FLAG_GET(shuffle) ? static_cast<unsigned>(testing::UnitTest::GetInstance()->random_seed())
                                              : 0);
  const auto below = [&](size_t limit) { return static_cast<uint32_t>(random() % limit); };
  const auto number = [&] { return numbers[below(std::size(numbers))]; };

  TextApp app;
  Label& label = app.AddLabel("");
  label.SetStyle(app->GetAssets().Load<TextStyle>("fonts/heading.yaml"));
  // A failed ASSERT leaves only ExpectHarmless, so the loop has to look for the failure itself to
  // stop at the first bad text.
  for (int round = 0; round < 500 && !HasFailure(); ++round) {
    std::string text;
    for (uint32_t count = below(40); count > 0; --count) {
      // Of ten kinds, 0 adds a raw byte, which may break the UTF-8, and 1 a code point, which may
      // be a surrogate. 2 adds a line separator or a direction control, and the other seven a
      // piece from the list.
      const uint32_t kind = below(10);
      if (kind == 0) text += static_cast<char>(below(256));
      if (kind == 1) text += EncodeCodePoints(below(2) ? below(0x1200) : below(0x20000));
      if (kind == 2) text += EncodeCodePoints(below(2) ? 0x2028 + below(8) : 0x2066 + below(4));
      if (kind > 2) text += pieces[below(std::size(pieces))];
    }
    SCOPED_TRACE(testing::PrintToString(text));
    label.SetText(text);
    label.SetFontSize(below(20) == 0 ? std::numeric_limits<float>::quiet_NaN() : number());
    label.SetMinFontSize(number());
    label.SetWraps(below(2));
    label.SetOverflow(static_cast<TextOverflow>(below(3)));
    label.SetAlignment(static_cast<TextAlignment>(below(24)));
    GetRectTransform(label).SetSizeDelta({number(), number()});
    ExpectHarmless(label);
  }
}

TEST(HostileTextTest, AFloodOfCharactersLeavesOtherLabelsAsTheyWere) {
  TextApp app(Draws::ForPictures);
  app.AddLabel("Old 细");
  app.Frames(1);
  const Picture before = app.TakePicture();

  Label& flood = app.AddLabel("");
  // This is far outside the 640 wide canvas, so the flood can change the picture only through what
  // it does to the shared atlas.
  GetRectTransform(flood).SetAnchoredPosition({2000, 0});
  // Two rounds of 2048 characters each, with none in common, ask for 4096 new glyphs.
  for (char32_t first = 0x5000; first < 0x6000; first += 2048) {
    flood.SetText(EncodeCodePoints(first, 2048));
    app.Frames(1);
  }
  EXPECT_TRUE(app.TakePicture().Pixels == before.Pixels);

  // While the atlas is full, ASCII still finds room, and nothing is drawn over and over.
  Label& late = app.AddLabel("New 광자");
  app.Frames(1);
  // Three quads are "New"; the space has none, and the two Korean syllables have found no room
  // yet.
  EXPECT_EQ(late.GetMesh().Vertices.size(), 4 * 3);
  const int64_t drawn = GlyphAtlas::Current().DrawnCount();
  app.Frames(3);
  EXPECT_EQ(GlyphAtlas::Current().DrawnCount(), drawn);

  flood.SetEnabled(false);
  app.Frames(1);
  // Once the flood gives up its cells, the label gets its two missing syllables without being
  // touched: 3 + 2 quads.
  EXPECT_EQ(late.GetMesh().Vertices.size(), 4 * 5);
}

TEST(HostileTextTest, ALongChatHoldsOnlyTheGlyphsInView) {
  TextApp app(Draws::ForPictures,
              "/List: {RectTransform: {size: [400, 300]}, RectMask: {}, /Rows: {RectTransform: {}}}");
  SceneObject* rows = app.Root->FindDescendant("Rows").Get();
  for (int row = 0; row < 100; ++row) {
    // No two rows share a character, so the 100 rows have 3000 different glyphs between them.
    Label& label = app.AddLabel(EncodeCodePoints(static_cast<char32_t>(0x5000 + row * 30), 30), rows);
    GetRectTransform(label).SetAnchoredPosition({0, -100 * row});
  }
  app.Frames(1);
  const Picture top = app.TakePicture();
  EXPECT_LE(GlyphAtlas::Current().DrawnCount(), 3 * 30);

  // The last step, 100 % 100, scrolls back to the first row, so that the picture can be compared
  // with the one from the start.
  for (int row = 0; row <= 100; ++row) {
    GetRectTransform(*rows).SetAnchoredPosition({0, row % 100 * 100});
    app.Frames(1);
  }
  EXPECT_GT(GlyphAtlas::Current().DrawnCount(), 100 * 30);  // the first rows had lost their cells
  EXPECT_TRUE(app.TakePicture().Pixels == top.Pixels);
}

}  // namespace
}  // namespace game
