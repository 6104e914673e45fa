/*
 * Checks what a label draws and how much work it does for it. One test draws a whole screen of
 * styles and scripts and looks at single pixels; the others read the mesh, the layout or the
 * counters of the canvas without needing a picture. The mesh is in quads of four vertices,
 * starting at the bottom left and going on to the top left and top right, which the colour checks
 * rely on. Where a size depends on a fitter, a frame has to run before it is read.
 */
#include "engine/text/label.h"

#include <gmock/gmock.h>

#include <string>
#include <vector>

#include "engine/canvas/canvas_system.h"
#include "engine/graphics/graphics.h"
#include "tests/engine/text/text_app.h"

namespace game {
namespace {

TEST(LabelTest, ShowsEveryStyleAndScript) {
  std::string screen = R"(
RectTransform: {}
Canvas: {}
/Back: {RectTransform: {anchors: Fill}, Image: {color: "#3A3468"}}
/Gold: {RectTransform: {anchors: TopLeft, position: [920, -20], size: [340, 140]}, Image: {sprite: ui/button_gold.svg}}
/Blue: {RectTransform: {anchors: TopLeft, position: [560, -20], size: [340, 140]}, Image: {sprite: ui/button_blue.svg}}
)";
  // Each call adds one more child to the screen, named L1, L2 and so on. Boxes are given from the
  // top left corner with y downwards, while positions grow upwards, hence the minus.
  auto add = [&, count = 0](Rect box, const std::string& fields) mutable {
    screen += fmt::format("/L{}:\n  RectTransform: {{anchors: TopLeft, position: [{}, {}], size: [{}, {}]}}\n", ++count,
                          box.x, -box.y, box.width, box.height);
    // The fields are joined on rather than formatted, so braces in them would need no doubling,
    // unlike those in the line above.
    screen += "  Label: {" + fields + "}\n";
  };
  // These are the starts of a field list: each ends in a comma, so that more fields can follow.
  const std::string title = "style: fonts/title.yaml, ", caption = "style: fonts/caption.yaml, ";
  add({920, 36, 340, 64}, title + "text: Versus, size: 53, outlineColor: '#5A2408', gradient: ['#FFFFFF', '#FFF0C0']");
  add({920, 100, 340, 30}, caption + "text: Win to earn 30, size: 18, outlineColor: '#5A2408'");
  add({560, 44, 340, 50},
      title + "text: Campaign, size: 37, outlineColor: '#14246A', gradient: ['#FFFFFF', '#D8ECFF']");
  add({560, 96, 340, 30}, caption + "text: 'Chapter 2: Grey Hold', size: 16, outlineColor: '#14246A'");
  add({20, 20, 520, 30}, "style: fonts/heading.yaml, text: Key Forge 1234, size: 22, align: Left");
  add({20, 55, 520, 30}, title + "text: Ashkeeper Crossbowmen Trebuchet Крепость, size: 20, align: Left");
  add({20, 90, 520, 30}, caption + "text: '12,480 <size=16>Level 5 <size=13>1h 20m <size=11>620 / 1,000', align: Left");
  add({20, 125, 520, 20}, caption + "text: Hero Squad Siege engine, size: 12, color: '#B8B0E0', align: Left");
  add({20, 160, 760, 200}, title + "text: Victory!, size: 170, gradient: ['#FFFFFF', '#FFC83A']");
  const std::string story =
      "text: 'The <b>Warden</b> shields all <color=#35E0C2>friendly squads</color> near him for 12.<size=12>5</size> "
      "seconds, and knocks down whoever stands in the way of his hammer.', ";
  // The same story is justified, set smaller, and last put into a box that is too small for it, to
  // end in an ellipsis.
  add({820, 180, 440, 80}, story + "size: 18, align: TopJustified");
  add({820, 265, 440, 40}, story + "size: 14, align: TopLeft");
  add({820, 310, 300, 44}, story + "size: 18, align: TopLeft, overflow: Ellipsis");
  const std::string scripts =
      "align: Left, text: 'Ελληνικά Русский العربية לוחם ภาษาไทย हिन्दी क्षत्रिय 细胞治疗 携帯ヒーリング 광자 블레이드 "
      "Việt Ç ★ 😀', ";
  add({20, 380, 1240, 40}, scripts + "size: 16");
  add({20, 420, 1240, 40}, scripts + caption + "size: 24");
  add({20, 470, 1240, 140}, scripts + title + "size: 48");
  add({20, 620, 1240, 80}, "text: 'Sharp corners: AVWM 4kx& Ç ø', size: 80, align: Left");

  ScreenApp app({{"screen.yaml", screen}}, {1280, 720});
  app.Spawn("screen.yaml");
  app.Frames(1);
  // Down through the dot of "Victory!": its fill near the end of the gradient, its outline, its shadow, and the back.
  const Picture picture = app.TakePicture("text");
  EXPECT_EQ(Graphics::Current().Counted().DrawCalls, 2);  // the large backdrop, and all the rest
  // 720 - 315 turns a distance from the top into a row from the bottom. The text's box reaches
  // from 160 to 360 below the top, so all four points lie within it. The tolerance leaves room for
  // the gradient.
  EXPECT_THAT(picture.At(720, 720 - 315), IsColor(0xFFD25E, 12));
  EXPECT_THAT(picture.At(720, 720 - 326), IsColor(0x1B1430));
  EXPECT_THAT(picture.At(720, 720 - 339), IsColor(0x1B1430));
  EXPECT_THAT(picture.At(720, 720 - 350), IsColor(0x3A3468));
}

/// The colour of each quad's top left corner, as 0xRRGGBBAA.
std::vector<uint32_t> GetQuadColors(Label& label) {
  std::vector<uint32_t> colors;
  const std::vector<CanvasVertex>& vertices = label.GetMesh().Vertices;
  for (size_t i = 1; i < vertices.size(); i += 4) colors.push_back(vertices[i].Tint.Pack());
  return colors;
}

TEST(LabelTest, PaintsShadowsThenOutlinesThenFills) {
  using testing::ElementsAre;
  TextApp app;
  // The space has no quad, and neither has "c", as its colour has an alpha of 0. That leaves two
  // quads in each of three layers.
  Label& label = app.AddLabel("a <color=#00FF00>b<color=#FFFFFF00>c");
  label.SetStyle(app->GetAssets().Load<TextStyle>("fonts/caption.yaml"));
  label.SetColor({1, 0, 1, 0.5f});
  label.SetOutlineColor({0, 0, 1, 1});
  // The label's alpha of 0.5 applies to every layer, as 0x7F. The tag replaces only the label's
  // magenta: "b" is green but just as transparent. Until a shadow colour is set, the shadows here
  // are as blue as the outlines.
  EXPECT_THAT(GetQuadColors(label), ElementsAre(0xFF7F, 0xFF7F, 0xFF7F, 0xFF7F, 0xFF00FF7F, 0x00FF007F));

  label.SetShadowColor({0, 0, 0, 1});
  label.SetFaceColor({0.5f, 1, 1, 1});
  label.SetMaxVisibleCharacters(2);
  // Two visible characters are "a" and the space, so each layer has one quad. The fill is the face
  // colour times the label's: red 0.5 * 1, green 1 * 0, blue 1 * 1.
  EXPECT_THAT(GetQuadColors(label), ElementsAre(0x7F, 0xFF7F, 0x7F00FF7F));

  label.SetDesaturation(1);
  // The outline was pure blue and the fill had half as much red as blue. Without saturation the
  // two channels agree, up to 1 for rounding.
  for (const CanvasVertex& vertex : label.GetMesh().Vertices) EXPECT_NEAR(vertex.Tint.r, vertex.Tint.b, 1);
}

TEST(LabelTest, AGradientHasFourCornersAndCanBeSwitchedOff) {
  ScreenApp app({{"label.yaml", "RectTransform: {}\nLabel: {text: H, size: 100}"},
                 {"gradient.yaml", "TextGradient: {colors: ['#00FF00', '#FFFF00', '#000000', '#FF0000']}"}},
                {64, 64}, Draws::Never);
  Label& label = *app.Spawn("label.yaml")->GetComponent<Label>();
  label.SetGradientPreset(app->GetAssets().Load<TextGradient>("gradient.yaml"));
  const auto corner = [&](size_t i) { return label.GetMesh().Vertices[i].Tint; };
  // The preset lists top left, top right, bottom left and bottom right, while the mesh begins at
  // the bottom left. So vertex 0 has the third colour, black.
  EXPECT_THAT(corner(0), IsColor(0x000000, 50));
  EXPECT_THAT(corner(1), IsColor(0x00FF00, 50));
  EXPECT_THAT(corner(2), IsColor(0xFFFF00, 50));
  label.SetGradientEnabled(false);
  EXPECT_THAT(corner(0), IsColor(0xFFFFFF));
}

TEST(LabelTest, GetsTheRoomThatItAsksFor) {
  TextApp app(Draws::Never, R"(
/Line: {RectTransform: {}, ContentSizeFitter: {width: Preferred, height: Preferred}, Label: {text: Two words}}
/Page: {RectTransform: {size: [60, 0]}, ContentSizeFitter: {height: Preferred}, Label: {text: Two words}}
)");
  Label &line = *app.Root->FindChild("Line")->GetComponent<Label>(),
        &page = *app.Root->FindChild("Page")->GetComponent<Label>();
  // The first round keeps the text from the scene, and the second checks that the boxes follow a
  // change.
  for (const char* text : {"Two words", "And then some"}) {
    line.SetText(text);
    page.SetText(text);
    app.Frames(1);
    EXPECT_EQ(GetRectTransform(line).Size(), line.MeasureText(text, 20, false));
    EXPECT_EQ(line.Layout().Lines().size(), 1);
    // At size 20 a line is 24 high, and a width of 60 holds one word: two words make 48, three
    // make 72.
    EXPECT_NEAR(GetRectTransform(page).Size().y, 24.0 * static_cast<double>(Split(text, ' ').size()), 0.01);
    EXPECT_FALSE(line.Overflows() || page.Overflows());
  }
  // Twice the size alone would give about twice the width, so the rest must come from the last
  // argument.
  EXPECT_GT(line.MeasureText("Two", 40, true).x, 2 * line.MeasureText("Two", 20, false).x);
}

TEST(LabelTest, DoesOnlyTheWorkThatAChangeNeeds) {
  TextApp app(Draws::Never, "/Line: {RectTransform: {}, ContentSizeFitter: {width: Preferred}, Label: {text: a}}");
  Label& label = *app.Root->FindChild("Line")->GetComponent<Label>();
  app.Frames(1);
  int changes = 0;
  label.TextChanged.Subscribe(&app, [&](Label&) { ++changes; });
  // The counts are taken after the first frame, so that building the label doesn't count as work
  // for the changes below.
  const int64_t layouts = CanvasUpdater::Current().LayoutCount(), meshings = CanvasSystem::Current().Counted().Meshings;

  label.SetText("a");
  app.Frames(2);
  label.SetColor({1, 0, 0, 1});
  label.OnFieldsAnimated();
  app.Frames(2);
  // One new mesh is for the colour. Setting the same text again costs nothing, and the call for
  // animated fields adds no second mesh to that of the colour.
  EXPECT_EQ(CanvasSystem::Current().Counted().Meshings, meshings + 1);
  // A colour can't change a size, so even the fitter on this label mustn't cause another layout.
  EXPECT_EQ(CanvasUpdater::Current().LayoutCount(), layouts);
  EXPECT_EQ(changes, 0);

  label.SetText("aa");
  // The event comes during SetText, and the new count can be read at once, before the next frame.
  EXPECT_EQ(changes, 1);
  EXPECT_EQ(label.CharacterCount(), 2);
  app.Frames(1);
  // Both letters use the cell that the first "a" was drawn into.
  EXPECT_EQ(GlyphAtlas::Current().DrawnCount(), 1);
}

}  // namespace
}  // namespace game
