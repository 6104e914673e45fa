#include "client/toolkit/lists/scroll_rect_paginator.h"
#include "client/toolkit/lists/scroll_rect_smooth_position_setter.h"
#include "engine/canvas/canvas_group.h"
#include "engine/input/input.h"
#include "tests/client/toolkit/page_app.h"

namespace game {
namespace {

/// Five pages of 400.
class PaginatorTest : public testing::Test {
 protected:
  explicit PaginatorTest(const std::string& settings = "{}")
      : app_(R"(
/Pager:
  RectTransform: {size: 400}
  RaycastArea: {}
  ScrollView: {content: Pages, horizontal: true, vertical: false}
  /Pages: {RectTransform: {anchors: LeftEdge, size: [2000, 0]}}
  ScrollRectPaginator: )" +
             settings) {
    pager_.PageChanged.Subscribe(&app_, [this](int page) { events_.push_back(fmt::format("page {}", page)); });
    pager_.HasNextChanged.Subscribe(&app_, [this](bool has) { events_.push_back(fmt::format("next {}", has)); });
    pager_.HasPreviousChanged.Subscribe(&app_, [this](bool has) { events_.push_back(fmt::format("back {}", has)); });
  }

  float Scrolled() const { return 440 - app_.CornerOf("Pages").x; }
  void SetWidth(float width) { app_.RectOf("Pages").SetSizeDelta({width, 0}); }
  std::vector<std::string> TakeEvents() { return std::exchange(events_, {}); }

  /// Before the app, whose last frame can still add to it.
  std::vector<std::string> events_;
  PageApp app_;
  ScrollRectPaginator& pager_ = app_.Get<ScrollRectPaginator>("Pager");
};

TEST_F(PaginatorTest, HalfPagesRoundToEvenAndNoWidthMeansNoPages) {
  SetWidth(1000);
  EXPECT_EQ(pager_.NumberOfPages(), 2);
  SetWidth(1400);
  EXPECT_EQ(pager_.NumberOfPages(), 4);
  app_.RectOf("Pager").SetSizeDelta({0, 0});
  pager_.SetPage(3, false);
  EXPECT_EQ(pager_.NumberOfPages(), 0);
  EXPECT_THAT(events_, testing::IsEmpty());
}

TEST_F(PaginatorTest, AnInstantChangeReportsOnlyTheNeighbours) {
  pager_.SetPage(99, true);
  EXPECT_FLOAT_EQ(Scrolled(), 1600);
  EXPECT_THAT(TakeEvents(), testing::ElementsAre("next false", "back true"));
}

TEST_F(PaginatorTest, GlidesWithoutAJumpHoweverLongItIs) {
  SetWidth(400 * 200);
  app_.Frames(1);
  pager_.SetNextPage(false);
  for (float lastStep = 100; !pager_.IsAtTargetPosition() && Time().RealTime() < 2;) {
    const float before = Scrolled();
    app_.Frames(1);
    ASSERT_LE(Scrolled() - before, lastStep + 0.05f);
    lastStep = Scrolled() - before;
  }
  EXPECT_NEAR(Scrolled(), 400, 0.5);
}

TEST_F(PaginatorTest, ShrinkingContentLeadsToTheNewLastPage) {
  pager_.SetPage(3, true);
  TakeEvents();
  SetWidth(800);
  app_.Player.Wait(2);
  EXPECT_THAT(TakeEvents(), testing::ElementsAre("page 1", "next false"));
  EXPECT_NEAR(Scrolled(), 400, 0.5);
}

TEST_F(PaginatorTest, DragsTurnPagesByDistanceOrSpeed) {
  const struct {
    float Pages, Seconds;
    int Turned;
  } cases[] = {{1.6f, 0.6f, 2}, {0.4f, 0.6f, 0}, {0.4f, 0.1f, 1}, {-0.6f, 0.6f, -1}, {1.1f, 0.1f, 1}};
  for (const auto& [pages, seconds, turned] : cases) {
    pager_.SetPage(1, true);
    app_.Player.Fling(Vector2(800, 360), Vector2(800 - 400 * pages, 360), seconds);
    app_.Player.Wait(2);
    EXPECT_NEAR(Scrolled(), 400 * (1 + turned), 0.5) << pages << " in " << seconds;
  }
}

TEST_F(PaginatorTest, ASecondFingerAndACancelledDragTurnNothing) {
  app_.Player.Press(Vector2(800, 360));
  app_.Player.MoveTo(Vector2(500, 360));
  app_.Player.Fling(Vector2(800, 300), Vector2(500, 300));
  Input::Current().Post(TouchEvent{0, TouchPhase::Cancelled, {500, 360}});
  app_.Frames(100);
  EXPECT_THAT(events_, testing::IsEmpty());
  EXPECT_NEAR(Scrolled(), 0, 0.5);
}

class SwipeOnlyPaginatorTest : public PaginatorTest {
 protected:
  SwipeOnlyPaginatorTest() : PaginatorTest("{isScrollable: false}") {}
};

TEST_F(SwipeOnlyPaginatorTest, OnlyAQuickDragMovesIt) {
  app_.Player.Drag(Vector2(800, 360), Vector2(200, 360), 0.6);
  EXPECT_EQ(Scrolled(), 0);
  app_.Player.Fling(Vector2(800, 360), Vector2(700, 360));
  app_.Player.Wait(2);
  EXPECT_NEAR(Scrolled(), 400, 0.5);
}

/// The kit's list, from y = 160 to 560, with ten rows of 100.
std::string MakeScrollingList(const std::string& more) {
  std::string text = "/List:\n  use: kit/list.yaml\n" + more + "\n  /Items:\n";
  for (int i = 0; i < 10; ++i)
    text += fmt::format("    /Row{}: {{RectTransform: {{}}, LayoutElement: {{min: 100}}}}\n", i);
  return text;
}

TEST(SmoothPositionSetterTest, HoldsTheItemInViewUntilThePlayerMayScroll) {
  for (const bool isInterruptable : {true, false}) {
    PageApp app(MakeScrollingList(
        fmt::format("  ScrollRectSmoothPositionSetter: {{autoScrollInterruptable: {}}}", isInterruptable)));
    app.Get<ScrollRectSmoothPositionSetter>("List").SetPositionToItem(6, false);
    app.Frames(2);
    EXPECT_LT(app.CornerOf("Row6").y, 0);
    app.Player.Wait(2);
    EXPECT_NEAR(app.CornerOf("Row6").y, 160, 0.1);
    app.Player.Drag(Vector2(640, 200), Vector2(640, 400));
    app.Player.Wait(2);
    EXPECT_EQ(app.CornerOf("Row6").y > 300, isInterruptable);
  }
}

TEST(ScrollbarHiderTest, TheBarShowsAtFirstAndWhileItMoves) {
  PageApp app(MakeScrollingList("  /Bar: {CanvasGroup: {}, Scrollbar: {value: 0}, ScrollbarHider: {}}"));
  const CanvasGroup& group = app.Get<CanvasGroup>("Bar");
  app.Player.Wait(1.3);
  EXPECT_EQ(group.Alpha(), 1);
  app.Player.Wait(0.7);
  EXPECT_EQ(group.Alpha(), 0);
  app.Player.TurnWheel("List", {0, -1});
  EXPECT_EQ(group.Alpha(), 1);
  app.Player.Wait(0.7);
  EXPECT_NEAR(group.Alpha(), 0.5, 0.15);
}

TEST(ClampElasticScrollRectTest, ContentThatFitsCantBePulled) {
  PageApp app("/List: {use: kit/list.yaml, ClampElasticScrollRect: {}}");
  const Vector2 rest = app.CornerOf("Items");
  for (const float y : {500.f, 200.f}) {
    app.Player.Press("List");
    app.Player.MoveTo(Vector2(640, y));
    EXPECT_THAT(app.CornerOf("Items"), IsNear(rest));
    app.Player.Release();
  }
}

TEST(ClampElasticScrollRectTest, AListThatIsShownLaterStartsAtItsTop) {
  PageApp app(MakeScrollingList("  active: false\n  ClampElasticScrollRect: {}"));
  app.Find("List").SetActive(true);
  app.Frames(2);
  EXPECT_NEAR(app.CornerOf("Row0").y, 560 - 8 - 100, 0.1);
}

TEST(SubScrollRectTest, TheOuterViewGetsTheDragsAlongItsAxis) {
  PageApp app(R"(
/Outer:
  RectTransform: {size: 600}
  ScrollView: {content: Page}
  /Page:
    RectTransform: {size: [600, 2000]}
    /Inner:
      RectTransform: {size: 600}
      RaycastArea: {}
      ScrollView: {content: Map, horizontal: true}
      SubScrollRect: {}
      /Map: {RectTransform: {size: 2000}}
)");
  app.Player.Drag(Vector2(640, 300), Vector2(640, 500));
  EXPECT_GT(app.RectOf("Page").AnchoredPosition().y, 100);
  EXPECT_EQ(app.RectOf("Map").AnchoredPosition(), Vector2(0));
  EXPECT_FALSE(app.Get<ScrollView>("Outer").IsDragging());
  app.Player.Drag(Vector2(540, 400), Vector2(740, 400));
  EXPECT_GT(app.RectOf("Map").AnchoredPosition().x, 100);
}

}  // namespace
}  // namespace game
