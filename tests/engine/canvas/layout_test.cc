/*
 * Checks layout groups, fitters and anchors by spawning a scene, running frames and comparing
 * where the rectangles end up. DescribeRects turns a tree into text, measured from the top left
 * corner of its root. The count of layout runs is compared as well: a settled scene must cause no
 * more of them, and a change exactly one. Two small components act as probes, one whose height
 * depends on its width and one that hides itself while a layout runs.
 */
#include "engine/canvas/layout.h"

#include <fmt/format.h>

#include "engine/canvas/layout_element.h"
#include "engine/canvas/linear_layout_group.h"
#include "tests/engine/math/matchers.h"
#include "tests/engine/test_app.h"

namespace game {
namespace {

/// Like running text: the narrower it is, the higher it gets.
class ThousandSquareUnits final : public SceneComponent, public ILayoutElement {
  LayoutSizes GetLayoutSizes(Axis axis) override {
    // The height is worked out from the current width, so widths must be settled before heights
    // are asked for. At a width of 100 it is 1000 / 100 = 10; a stale width would give another
    // height.
    return {0, axis == HORIZONTAL ? 1000 : 1000 / GetRectTransform(*this).Size().x};
  }
};

void RegisterLayoutProbes(AppOptions& options) { options.Classes.Register<ThousandSquareUnits>("Words"); }

/// "left top width height" of the active descendants, from the top left corner of the root.
std::string DescribeRects(const SceneObject& root) {
  // Corner 1 is the top left one. World y points up, so the tops below are taken as origin minus
  // corner to count downwards.
  const Vector3 origin = GetRectTransform(root).WorldCorners()[1];
  std::vector<std::string> rects;
  for (const Ref<RectTransform>& rect : root.GetComponentsInChildren<RectTransform>()) {
    const Vector3 corner = rect->WorldCorners()[1];
    const auto round = [](float value) { return std::lround(value); };
    // The search also returns the root itself, whose place would be 0 0 in each row.
    if (&rect->Owner() == &root) continue;
    rects.push_back(fmt::format("{} {} {} {}", round(corner.x - origin.x), round(origin.y - corner.y),
                                round(rect->Size().x), round(rect->Size().y)));
  }
  return fmt::format("{}", fmt::join(rects, " | "));
}

std::string LayoutChild(const char* name, const char* element) {
  // The size of 7 x 9 shows up in a result just where a group leaves the size of a child alone.
  // The text starts with a comma, so something must come before it.
  return fmt::format(", /{}: {{RectTransform: {{size: [7, 9]}}, LayoutElement: {{{}}}}}", name, element);
}

TEST(Layout, PlacesRectanglesAsTheTableSays) {
  // With a spacing of 90, 110 of 200 remain. The minimums take 20 + 40 = 60, and the other 50 are
  // half of the 100 still wanted, so the widths become 30 and 80. A spacing of 190 leaves 10, less
  // than the minimums, which are kept and run past the edge.
  const std::string small = LayoutChild("A", "min: [20, 10], preferred: [40, 20]");
  const std::string large = LayoutChild("B", "min: [40, 10], preferred: [120, 30]");
  // Next to A's 40, the free 160 are shared 1 to 3, giving 40 and 120. D has no flexible height
  // and ends up with 0.
  const std::string flexible = LayoutChild("C", "flexible: [1, 1]") + LayoutChild("D", "flexible: [3, 0]");
  const std::pair<std::string, std::string> rows[] = {
      {"/A: {RectTransform: {anchors: Fill, size: [-20, -10]}}", "10 5 180 90"},
      {"/A: {RectTransform: {anchors: TopEdge, position: [0, -10], size: [-40, 30]}}", "20 10 160 30"},
      {"/A: {RectTransform: {anchors: BottomRight, position: [-5, 5], size: [50, 20]}}", "145 75 50 20"},
      {"/A: {RectTransform: {anchors: Left, pivot: 0.5, size: 20}}", "-10 40 20 20"},
      {"/A: {RectTransform: {anchors: [0.25, 0, 0.75, 0.5]}, /B: {RectTransform: {anchors: RightEdge, size: [10, 0]}}}",
       "50 50 100 50 | 140 50 10 50"},

      {"HorizontalLayoutGroup: {spacing: 10, padding: [1, 2, 3, 4]}" + small + large, "1 4 40 20 | 51 4 120 30"},
      {"HorizontalLayoutGroup: {alignment: BottomRight}" + small + large, "40 80 40 20 | 80 70 120 30"},
      {"HorizontalLayoutGroup: {spacing: 90, alignment: Center}" + small + large, "0 40 30 20 | 120 35 80 30"},
      {"HorizontalLayoutGroup: {spacing: 190, alignment: Top}" + small + large, "0 0 20 20 | 210 0 40 30"},
      {"HorizontalLayoutGroup: {alignment: Top}" + small + flexible, "0 0 40 20 | 40 0 40 100 | 80 0 120 0"},
      {"VerticalLayoutGroup: {expandWidth: true, expandHeight: true}" + small + large, "0 0 200 45 | 0 45 200 55"},
      {"VerticalLayoutGroup: {controlWidth: false, controlHeight: false}" + small + large, "0 0 7 9 | 0 9 7 9"},
      {"VerticalLayoutGroup: {}" + LayoutChild("X", "ignoreLayout: true") + ", /Y: {RectTransform: {}, active: false}" +
           small,
       "97 46 7 9 | 0 0 40 20"},
      {"VerticalLayoutGroup: {padding: [50, 0, 50, 0]}, /W: {RectTransform: {}, Words: {}}" + small,
       "50 0 100 10 | 50 10 40 20"},

      {"GridLayoutGroup: {cellSize: [60, 20], spacing: 10}" + small + large + flexible,
       "0 0 60 20 | 70 0 60 20 | 140 0 60 20 | 0 30 60 20"},
      {"GridLayoutGroup: {cellSize: 20, constraint: FixedRowCount, alignment: Center}" + small + flexible,
       "80 30 20 20 | 80 50 20 20 | 100 30 20 20"},
      {"GridLayoutGroup: {cellSize: 0, constraint: FixedColumnCount, constraintCount: 0}" + flexible,
       "0 0 0 0 | 0 0 0 0"},

      {"/L: {RectTransform: {anchors: TopLeft}, ContentSizeFitter: {width: Min, height: Preferred}, "
       "VerticalLayoutGroup: {padding: 5}" +
           small + large + "}",
       "0 0 50 60 | 5 5 40 20 | 5 25 40 30"},
      {"/A: {RectTransform: {}, AspectRatioFitter: {}}", "50 0 100 100"},
      {"/A: {RectTransform: {}, AspectRatioFitter: {mode: EnvelopeParent}}", "0 -50 200 200"},
      {"/A: {RectTransform: {anchors: TopEdge}, AspectRatioFitter: {mode: WidthControlsHeight, aspectRatio: 4}}",
       "0 0 200 50"},
      // The inner group learns its size only from the outer one, through an object without any layout.
      {"HorizontalLayoutGroup: {padding: 10}, /Plain: {RectTransform: {}, LayoutElement: {flexible: 1}, "
       "/Inner: {RectTransform: {anchors: Fill}, VerticalLayoutGroup: {alignment: BottomRight}" +
           small + "}}",
       "10 10 180 80 | 10 10 180 80 | 150 70 40 20"},
  };
  for (const auto& [content, expected] : rows) {
    TestApp app({{"root.yaml", "{RectTransform: {size: [200, 100]}, " + content + "}"}}, RegisterLayoutProbes);
    const Ref<SceneObject> root = app.Spawn("root");
    app.Frames(1);
    EXPECT_EQ(DescribeRects(*root), expected) << content;
    const int64_t layouts = CanvasUpdater::Current().LayoutCount();
    // Placing the rectangles must not itself ask for another layout, or the scene would be laid
    // out again in each frame.
    app.Frames(2);
    EXPECT_EQ(CanvasUpdater::Current().LayoutCount(), layouts) << content;
  }
}

TEST(Layout, FollowsEveryChangeInTheSameFrameWithOneRun) {
  TestApp app({{"cell.yaml", "LayoutElement: {preferred: 10}"},
               {"root.yaml", R"({RectTransform: {size: [100, 10]}, HorizontalLayoutGroup: {alignment: Right},
                                 /Row: {HorizontalLayoutGroup: {}, /A: {use: cell.yaml}},
                                 /B: {RectTransform: {}}})"}});
  const Ref<SceneObject> root = app.Spawn("root");
  const Ref<SceneObject> row = root->FindChild("Row"), a = root->FindDescendant("A"), b = root->FindChild("B");
  // The changes add up, so their order matters. The root is centred on 0 and its right edge is at
  // 50, which puts A, 10 wide, at 40; a second cell after it moves it to 30. Near the end the edge
  // is at 100, and B (8) and the spacing (5) stand after A: 100 - 8 - 5 - 10 = 77.
  const std::pair<std::function<void()>, float> changes[] = {
      {[] {}, 40},
      {[&] { app.Spawn("cell", row.Get()); }, 30},
      {[&] { row->GetComponent<HorizontalLayoutGroup>()->SetSpacing(5); }, 25},
      {[&] { a->SetAsLastSibling(); }, 40},
      {[&] {
         b->AddComponent<LayoutElement>()->SetMin({8, 0});
       },
       32},
      {[&] { b->SetActive(false); }, 40},
      {[&] { b->SetActive(true); }, 32},
      {[&] {
         GetRectTransform(*root).SetSizeDelta({200, 10});
       },
       82},
      {[&] { b->SetParent(row.Get()); }, 77},
      {[&] { b->DestroyImmediate(); }, 90},
  };
  for (const auto& [change, left] : changes) {
    // Taken before the change, so that a layout run by the change itself would count too. The
    // first entry changes nothing; its one run comes from spawning the scene.
    const int64_t layouts = CanvasUpdater::Current().LayoutCount();
    change();
    app.Frames(1);
    EXPECT_FLOAT_EQ(GetRectTransform(*a).WorldCorners()[0].x, left);
    EXPECT_EQ(CanvasUpdater::Current().LayoutCount(), layouts + 1) << left;
  }
}

class HidesWhenResized final : public SceneComponent {
  // Called when the layout sizes the object, so the group loses a child while it is being laid
  // out.
  void OnRectChanged() override { Owner().SetActive(false); }
};

TEST(Layout, FollowsChangesThatAreMadeWhileItRuns) {
  TestApp app({{"root.yaml", "{RectTransform: {size: [200, 100]}, HorizontalLayoutGroup: {}" +
                                 LayoutChild("A", "min: 20") + LayoutChild("B", "min: 30") + "}"}});
  const Ref<SceneObject> root = app.Spawn("root");
  root->FindChild("A")->AddComponent<HidesWhenResized>();
  app.Frames(1);
  // B must move up to 0 in the same frame; with A's place kept, it would start at 20.
  EXPECT_EQ(DescribeRects(*root), "0 0 30 30");
}

TEST(RectTransform, KeepsWhatEachSetterPromises) {
  TestApp app(
      {{"root.yaml", "{RectTransform: {size: [200, 100]}, /A: {RectTransform: {anchors: TopLeft, size: 20}}}"}});
  const Ref<SceneObject> root = app.Spawn("root");
  RectTransform& rect = GetRectTransform(*root->FindChild("A"));
  rect.SetPosition({10, 20, 3});
  // The parent's top left corner is at (-100, 50), so the position counts from there: 10 + 100 and
  // 20 - 50.
  EXPECT_THAT(rect.AnchoredPosition(), IsNear(Vector2(110, -30)));
  EXPECT_THAT(rect.InverseTransformPoint({30, 0, 3}), IsNear(Vector3(20, -20, 0)));

  rect.SetAnchors(Vector2(0), Vector2(1));
  // New anchors keep the anchored position and the size delta, so the rectangle itself moves. The
  // pivot is at the top left, hence the lower offset of -30 - 20 = -50.
  EXPECT_THAT(rect.OffsetMin(), IsNear(Vector2(110, -50)));
  rect.FillParent();
  EXPECT_EQ(DescribeRects(*root), "0 0 200 100");
  rect.SetSizeWithCurrentAnchors(HORIZONTAL, 50);
  // The anchors still stretch over 200, so the setter has to make up for the parent's width; the
  // height stays as it was.
  EXPECT_EQ(DescribeRects(*root), "0 0 50 100");

  const Ref<SceneObject> other = app.Spawn("root");
  other->GetTransform().SetPosition({500, 0, 0});
  const Vector3 before = rect.Position();
  // The new parent stands 500 further right, so the local placement has to change for the world
  // position to stay.
  rect.Owner().SetParent(other.Get(), Keep::World);
  EXPECT_THAT(rect.Position(), IsNear(before));
}

}  // namespace
}  // namespace game
