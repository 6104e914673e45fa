/*
 * Checks layout components by building tiny pages from inline descriptions and comparing the
 * resulting rectangles, meshes and children with numbers worked out by hand. Several tests change
 * a size or add children and then run a frame, because the components react during the frame and
 * not at once. The expected values assume a screen of 1280 by 720 with the origin at the bottom
 * left.
 */
#include "client/toolkit/unused/fixed_canvas_scaler.h"
#include "client/toolkit/unused/grid.h"
#include "client/toolkit/unused/stretch_to_fill.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/fitters.h"
#include "engine/canvas/image.h"
#include "engine/canvas/layout_element.h"
#include "tests/client/toolkit/page_app.h"

namespace game {
namespace {

// The weights are 1, 2 and 1, since both a missing LayoutElement and a plain one count as 1. A
// therefore gets a quarter of the rectangle and B half of it. The direction decides at which side
// the first child starts.
TEST(AnchorLayoutGroupTest, SharesItsRectangleByWeight) {
  const std::pair<const char*, Anchors> firstChildren[] = {{"Left", {{0, 0}, {0.25f, 1}}},
                                                           {"Right", {{0.75f, 0}, {1, 1}}},
                                                           {"Up", {{0, 0}, {1, 0.25f}}},
                                                           {"Down", {{0, 0.75f}, {1, 1}}}};
  for (const auto& [direction, anchors] : firstChildren) {
    PageApp app(R"(
/A: {RectTransform: {}}
/B: {RectTransform: {}, LayoutElement: {flexible: 2}}
/C: {RectTransform: {}, LayoutElement: {}}
AnchorLayoutGroup: {direction: )" +
                std::string(direction) + "}");
    EXPECT_EQ(app.RectOf("A").AnchorMin(), anchors.Min) << direction;
    EXPECT_EQ(app.RectOf("A").AnchorMax(), anchors.Max) << direction;
    EXPECT_EQ(app.RectOf("B").Size().x * app.RectOf("B").Size().y, 1280 * 720 / 2) << direction;
  }
}

// Each page holds two rows of two cells. The width is 1 + 210 + 30 + 210 + 3 = 454 and the height
// 2 + 110 + 4 = 116, so the padding is given as left, bottom, right, top. E opens the second page
// at 1 + 210 + 30 = 241.
TEST(PaginatedLayoutGroupTest, FillsPagesRowByRow) {
  PageApp app(R"(
/Pages:
  RectTransform: {anchors: TopLeft}
  PaginatedLayoutGroup: {cellSize: [100, 50], cellSpacing: 10, pageSpacing: 30, padding: [1, 2, 3, 4]}
  ContentSizeFitter: {width: Preferred, height: Preferred}
  /A: &cell {RectTransform: {}}
  /B: *cell
  /C: *cell
  /D: *cell
  /E: *cell
)");
  EXPECT_EQ(app.RectOf("Pages").Size(), Vector2(454, 116));
  EXPECT_THAT(app.CornerOf("B"), IsNear(Vector2(111, 666)));
  EXPECT_THAT(app.CornerOf("C"), IsNear(Vector2(1, 606)));
  EXPECT_THAT(app.CornerOf("E"), IsNear(Vector2(241, 666)));
}

TEST(PaginatedLayoutGroupTest, PagesWithoutACellSizeFollowTheParent) {
  PageApp app("/Pager: {use: kit/pager.yaml, /Items: {/A: {RectTransform: {}}, /B: {RectTransform: {}}}}");
  app.RectOf("Pager").SetSizeDelta({500, 400});
  app.Frames(1);
  // Each item fills a page as wide as the pager, so two of them take 2 * 500.
  EXPECT_EQ(app.RectOf("Items").Size().x, 1000);
}

// A line is drawn every 20 units, beginning at 0. A width of 100 gives 5 lines and 101 begins a
// sixth, while the height of 40 gives 2. Each line is a quad of four vertices.
TEST(GridTest, DrawsALineForEachBegunStep) {
  const struct {
    const char* Grid;
    float Width;
    size_t Quads;
  } cases[] = {{"Grid: {}", 100, 5 + 2},
               {"Grid: {}", 101, 6 + 2},
               {"IntersectedGrid: {}", 100, 7 + 10},
               {"Grid: {density: 0}", 100, 0}};
  for (const auto& [grid, width, quads] : cases) {
    PageApp app(fmt::format("/Lines: {{RectTransform: {{pivot: 0, size: [{}, 40]}}, {}}}", width, grid));
    const CanvasMesh& mesh = app.Get<Grid>("Lines").GetMesh();
    ASSERT_EQ(mesh.Vertices.size(), quads * 4) << grid;
    // A density of 0 draws nothing, so there is no vertex to look at.
    if (quads == 0) continue;
    // The third vertex of the fifth quad: that line stands at 4 * 20 = 80 and spans the whole
    // height.
    EXPECT_EQ(mesh.Vertices[4 * 4 + 2].Position, Vector2(82, 40));
  }
}

// Three rows of four need at least 12 cells. Five children get 7 fillers, nine get 3, and thirteen
// start a fourth row and again get 3. The decoration and the hidden child don't count, and new
// children end up before the fillers.
TEST(GridLayoutFillerTest, KeepsTheRowsFullWithEmptyCellsAtTheEnd) {
  PageApp app(R"(
/Cells:
  RectTransform: {}
  GridLayoutGroup: {constraint: FixedColumnCount, constraintCount: 4}
  GridLayoutFiller: {emptyCellTemplate: other.yaml, minimumGroupCount: 3}
  /Decoration: {RectTransform: {}, LayoutElement: {ignoreLayout: true}}
  /Hidden: {RectTransform: {}, active: false}
)");
  SceneObject& cells = app.Find("Cells");
  const auto add = [&](int count) {
    for (int i = 0; i < count; ++i) SceneObject::Create<RectTransform>("X", &cells);
    app.Frames(1);
    std::string initials;
    for (const SceneObject* child : cells.Children()) initials += child->Name()[0];
    return initials;
  };
  EXPECT_EQ(add(5), "DHXXXXXooooooo");
  EXPECT_EQ(add(4), "DHXXXXXXXXXooo");
  EXPECT_EQ(add(4), "DHXXXXXXXXXXXXXooo");

  const int64_t layouts = CanvasUpdater::Current().LayoutCount();
  app.Frames(2);
  // Once the rows are full, idle frames must not cause another layout, which would show that the
  // filler keeps triggering itself.
  EXPECT_EQ(CanvasUpdater::Current().LayoutCount(), layouts);
}

// The picture is twice as wide as high. To cover 1920 by 1080 it needs 2160 by 1080, and the extra
// 240 are split when centered or all on the left when anchored right. To cover 300 by 100 it needs
// 300 by 150, with 25 sticking out below and above.
TEST(StretchToFillTest, CoversItsParentOnceThatHasASize) {
  const struct {
    Vector2 Parent;
    const char* Anchors;
    Vector2 Size, Corner;
  } cases[] = {{{1920, 1080}, "Center", {2160, 1080}, {-120, 0}},
               {{1920, 1080}, "Right", {2160, 1080}, {-240, 0}},
               {{300, 100}, "Fill", {300, 150}, {0, -25}}};
  const Owned<Sprite> sprite = Sprite::Create(Picture(PixelSize(2, 1)));
  for (const auto& [parent, anchors, size, corner] : cases) {
    PageApp app(fmt::format(R"(
/Parent:
  RectTransform: {{anchors: BottomLeft}}
  /Picture: {{RectTransform: {{anchors: {}}}, Image: {{}}, StretchToFill: {{}}}})",
                            anchors));
    app.Get<Image>("Picture").SetSprite(sprite.get());
    app.Frames(1);
    // The parent gets its size only after a first frame, so the component has to wait for it. It
    // removes itself once it has done its work.
    app.RectOf("Parent").SetSizeDelta(parent);
    app.Frames(1);
    EXPECT_THAT(app.RectOf("Picture").Size(), IsNear(size));
    EXPECT_THAT(app.CornerOf("Picture"), IsNear(corner));
    EXPECT_FALSE(app.Find("Picture").GetComponent<StretchToFill>());
  }
}

TEST(ImageAspectRatioFitterTest, ActsOnlyWhenTheSpriteChanges) {
  PageApp app(
      "/Picture: {RectTransform: {}, Image: {sprite: ui/scroll_track.svg}, AspectRatioFitter: {}, "
      "ImageAspectRatioFitter: {}}");
  AspectRatioFitter& fitter = app.Get<AspectRatioFitter>("Picture");
  EXPECT_FLOAT_EQ(fitter.AspectRatio(), 14 / 32.0f);
  // A ratio set by hand has to survive the next frame, because the sprite is still the same.
  fitter.SetAspectRatio(3);
  app.Frames(1);
  EXPECT_EQ(fitter.AspectRatio(), 3);
}

// The base factor is 1280 / 640 = 2. It stays as it is at 4 inches and grows to the full scale of
// 1.5 at 10 inches, which makes 3.
TEST(FixedCanvasScalerTest, GrowsWithTheScreensWidthInInches) {
  for (const auto& [inches, factor] : {std::pair(4.0f, 1.0), std::pair(7.0f, 1.255), std::pair(10.0f, 1.5)}) {
    const float dpi = 1280 / inches;
    PageApp app("FixedCanvasScaler: {scale: 1.5, referenceResolution: [640, 320]}", "{}",
                [&](AppOptions& options) { options.Screen.Dpi = dpi; });
    EXPECT_NEAR(app.Root->GetComponent<Canvas>()->ScaleFactor(), 2 * factor, 0.001);
  }
}

TEST(ObjectHelpersTest, HideAtFirstAndGoWithTheLastChild) {
  PageApp app("/Hidden: {DisableOnAwake: {}}\n/Holder: {DestroyWhenNoChildren: {}, /Effect: {}}");
  EXPECT_FALSE(app.Find("Hidden").IsActiveSelf());
  app.Find("Effect").DestroyImmediate();
  // The holder is destroyed during the next frame and not together with its last child.
  app.Frames(1);
  EXPECT_FALSE(app.Root->FindChild("Holder"));
}

// Both boxes are 120 wide, so the height alone decides: 90 shows the small object and 100 the
// large one. The objects start with Large active, so the low box has to swap them.
TEST(UISizeToggle, ShowsTheSmallObjectIfEitherSideIsShort) {
  ClientApp app({{"low.yaml", R"(
RectTransform: {size: [120, 90]}
UISizeToggle: {largeObject: Large, smallObject: Small}
/Large: {}
/Small: {active: false})"},
                 {"high.yaml", "{use: low.yaml, RectTransform: {size: [120, 100]}}"}},
                {.Drawing = Draws::Never});
  for (const bool isSmall : {true, false}) {
    const Ref<SceneObject> box = app.Spawn(isSmall ? "low.yaml" : "high.yaml");
    app.Frames(1);
    EXPECT_EQ(box->FindChild("Small")->IsActive(), isSmall);
    EXPECT_EQ(box->FindChild("Large")->IsActive(), !isSmall);
  }
}

}  // namespace
}  // namespace game
