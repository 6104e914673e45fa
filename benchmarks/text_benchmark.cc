/*
 * Times the stages that turn a string into a mesh, and the making of a single glyph's distance
 * field. The text cases share one routine, which repeats the work from a chosen stage onwards and
 * reuses the results of the earlier stages. They also report the allocations of an average
 * iteration. Both kinds of benchmark run inside an app with the built assets, from which the font
 * is loaded.
 */
#include <benchmark/benchmark.h>

#include <algorithm>
#include <cstdint>

#include "benchmarks/allocations.h"
#include "engine/app/app.h"
#include "engine/text/text_mesh.h"
#include "tests/project_folders.h"
#include "tests/temporary_folder.h"

namespace game {
namespace {

constexpr const char* SHORT_TEXT = "12,480 gold";
constexpr const char* PARAGRAPH =
    "The <b>Warden</b> shields all <color=#35E0C2>friendly squads</color> near him for twelve seconds, and knocks down "
    "whoever stands in the way of his hammer. He is slow to reach the walls, so send raiders ahead to draw the fire of "
    "the towers, and keep a few monks close behind him to heal his wounds.";

// The order of the members matters: the app takes its paths from the folder, and the font is
// loaded from the app while the scope exists. They are destroyed in reverse.
struct TextClient {
  AppOptions MakeOptions() const {
    AppOptions options;
    options.Device = DeviceOptions::InFolder(Folder.Path(), Folder.Path());
    options.MoreAssets = {BuildFolder() / "content/assets"};
    return options;
  }

  TemporaryFolder Folder;
  App Client{MakeOptions()};
  App::Scope Scope{Client};
  Ref<Font> Face = Client.GetAssets().Load<Font>("fonts/lato_semibold.font");
};

/// What a label has to do: for a new text, for a new size, and for a new colour.
enum class TextWork { ShapeArrangeAndMesh, ArrangeAndMesh, Mesh };

void LayOutText(benchmark::State& state, const char* source, TextWork work) {
  const TextClient client;
  const TextFrame frame{.Box = {0, 0, 400, 120}, .Size = 24, .MinSize = 10};
  TextPaint paint;
  paint.OutlineWidth = 0.075f;
  paint.ShadowOffset = {0, -0.07f};
  paint.OutlineColor = paint.ShadowColor = WHITE;
  ShapedText text;
  TextLayout layout;
  GlyphSet glyphs;
  CanvasMesh mesh;
  // The stages compare by their order in the enum. ArrangeAndMesh is 1, so shaping is skipped (1
  // <= 0 fails), arranging runs (1 <= 1), and meshing always does.
  const auto run = [&](TextWork from) {
    if (from <= TextWork::ShapeArrangeAndMesh) text.Shape(source, {client.Face});
    if (from <= TextWork::ArrangeAndMesh) layout.Arrange(text, frame);
    glyphs.Clear();
    mesh.Clear();
    AddTextToMesh(text, layout, paint, &glyphs, &mesh);
  };
  // This untimed full run gives the shorter kinds of work a shaped text and a layout to start
  // from. It also keeps first-time allocations out of the count below.
  run(TextWork::ShapeArrangeAndMesh);
  const int64_t allocations = CountAllocations();
  for (auto _ : state) run(work);
  state.counters["allocations"] = {static_cast<double>(CountAllocations() - allocations),
                                   benchmark::Counter::kAvgIterations};
}
BENCHMARK_CAPTURE(LayOutText, ShortWithNewText, SHORT_TEXT, TextWork::ShapeArrangeAndMesh);
BENCHMARK_CAPTURE(LayOutText, ShortWithNewColor, SHORT_TEXT, TextWork::Mesh);
BENCHMARK_CAPTURE(LayOutText, ParagraphWithNewText, PARAGRAPH, TextWork::ShapeArrangeAndMesh);
BENCHMARK_CAPTURE(LayOutText, ParagraphWithNewSize, PARAGRAPH, TextWork::ArrangeAndMesh);
BENCHMARK_CAPTURE(LayOutText, ParagraphWithNewColor, PARAGRAPH, TextWork::Mesh);

void MakeGlyph(benchmark::State& state, char16_t character) {
  const TextClient client;
  // The character may come from another font than Face. A glyph number is valid only in its own
  // font, so the outline is taken from this one too.
  Font& font = client.Face->FindFontFor({&character, 1}, false);
  const uint16_t glyph = font.FindGlyph(character);
  for (auto _ : state) {
    const Outline outline = font.GetOutline(glyph);
    const Rect ink = outline.Bounds();
    // The field is square: ink 0.4 wide and 0.6 high gives a side of 0.6 plus the reach at both
    // ends.
    const float side = std::max(ink.width, ink.height) + 2 * FIELD_REACH;
    benchmark::DoNotOptimize(MakeDistanceField(outline, {ink.x - FIELD_REACH, ink.y - FIELD_REACH, side, side}, 64));
  }
}
BENCHMARK_CAPTURE(MakeGlyph, Latin, u'g');
BENCHMARK_CAPTURE(MakeGlyph, Chinese, u'療');

}  // namespace
}  // namespace game
