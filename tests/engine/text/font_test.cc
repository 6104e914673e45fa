/*
 * Checks fonts at three stages: source text is built and checked for mistakes, a loaded font picks
 * glyphs and fallbacks, and an outline becomes a distance field. The font tests work on files that
 * a test client or the test itself puts into a temporary folder, while the distance field test
 * needs no client and works on numbers alone.
 */
#include "engine/text/font.h"

#include <gmock/gmock.h>

#include <cmath>
#include <filesystem>
#include <string>
#include <utility>
#include <vector>

#include "engine/assets/asset_build.h"
#include "engine/assets/asset_check.h"
#include "tests/engine/text/text_app.h"

namespace game {
namespace {

TEST(FontTest, EveryFontFindsGlyphsForWhatPlayersWrite) {
  TextApp app;
  for (const char* name : {"lato_semibold", "lato_black", "vollkorn_black"}) {
    ShapedText text;
    text.Shape("Ελληνικά Русский العربية اُردُو ہے לוחם ภาษาไทย हिन्दी 细胞治療 携帯ヒーリング 광자 블레이드 Việt ★😀",
               {app.LoadFont(name)});
    for (const ShapedText::Character& character : text.Characters()) {
      for (const ShapedText::Glyph& glyph : text.GlyphsOf(character)) {
        // Glyph 0 is what a font gives for a character that it lacks, so it would mean that no
        // fallback covered it either.
        EXPECT_NE(glyph.Id, 0) << name << " at byte " << character.Offset;
      }
    }
  }
}

TEST(FontTest, OpensAFallbackOnlyWhenItIsNeeded) {
  TestApp app({{"main.font", "{file: Lato-Black.ttf, package: x, fallbacks: [thai.font]}"},
               {"thai.font", "{file: NotoSansThai-Bold.ttf, package: x}"}});
  // The client's build needs this file, so it goes only now, before the load. Ж must then be found
  // without it, while ก makes the font open it and throw.
  std::filesystem::remove(app.Folder().Path() / "packaged/assets/thai.font.bin");
  Font& font = *app->GetAssets().Load<Font>("main.font");
  EXPECT_EQ(&font.FindFontFor(u"Ж", true), &font);
  EXPECT_ANY_THROW(font.FindFontFor(u"ก", false));
}

TEST(FontTest, TheBuildNamesMistakes) {
  const std::pair<const char*, const char*> cases[] = {
      {"package: fonts-gone\nfile: Gone.ttf",
       "a.font:2: 'Gone.ttf' is not among the system's fonts: install the package fonts-gone"},
      {"file: Lato-Black.ttf", "a.font:1: a font needs a 'file' and a 'package'"},
      {"file: Lato-Black.ttf\npackage: x\nitalic: a.font", "a.font:3: a font has no 'italic'"},
      {"file: Lato-Black.ttf\npackage: x\nfallbacks: [b.font]", "a.font:3: there is no asset 'b.font'"},
      {"file: Lato-Black.ttf\npackage: x\nfeatures: [lining]", "a.font:3: 'lining' is no OpenType feature"},
  };
  for (const auto& [source, mistake] : cases) {
    const TemporaryFolder folder;
    folder.Write("sources/a.font", source);
    std::vector<std::string> mistakes = BuildAssets(folder.Path() / "sources", folder.Path() / "built", {});
    // A mistake may turn up in either stage; the built folder is checked only if the build had
    // nothing to report.
    if (mistakes.empty()) mistakes = CheckAssets(IndexFolder(folder.Path() / "built"), {}, Translations());
    EXPECT_THAT(mistakes, testing::ElementsAre(testing::EndsWith(mistake)));
  }
}

TEST(DistanceFieldTest, MeasuresToTheEdgeOfOverlappingContours) {
  // Two rectangles that together cover the unit square. A pixel is 0.02 wide, and the first is centred on -0.25.
  Outline outline;
  for (const Rect& rect : {Rect{0, 0, 0.6f, 1}, Rect{0.4f, 0, 0.6f, 1}}) {
    outline.MoveTo(rect.Min());
    for (const Vector2 corner : {{rect.x, 1}, rect.Max(), {rect.Max().x, 0}, rect.Min()}) outline.LineTo(corner);
  }
  const std::vector<uint8_t> field = MakeDistanceField(outline, {-0.26f, -0.26f, 1.6f, 1.6f}, 80);
  // A byte of 0 is FIELD_REACH outside the shape, 255 is FIELD_REACH inside, and the edge lies
  // halfway at 127.5.
  const auto distanceAt = [&](size_t x, size_t y) { return (field[y * 80 + x] / 127.5f - 1) * FIELD_REACH; };
  // Pixel 12 is centred on -0.25 + 12 * 0.02 = -0.01, just outside the left edge. Pixel 33 is at
  // 0.41, only 0.01 from the second rectangle's left edge, which mustn't count.
  EXPECT_NEAR(distanceAt(12, 40), -0.01, 0.001);
  EXPECT_NEAR(distanceAt(17, 40), 0.09, 0.001);
  EXPECT_NEAR(distanceAt(10, 9), -std::hypot(0.05, 0.07), 0.001);
  EXPECT_NEAR(distanceAt(33, 40), FIELD_REACH, 0.001);  // beside an edge that runs through the other rectangle
  EXPECT_NEAR(distanceAt(79, 79), -FIELD_REACH, 0.001);
}

}  // namespace
}  // namespace game
