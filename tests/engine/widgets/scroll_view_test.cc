/*
 * Drags, flings and wheels a long list that holds a button, a slider and a sideways list, and
 * checks how far it moves and who gets the gesture. MakeListScreen() lays it all out, ListApp
 * loads it, and Scrolled() reads the offset from the content's position. Before a press turns into
 * a drag, the finger uses up 10 pixels, which the expected distances leave out. Time is scaled to
 * 0 throughout, so scrolling has to run on unscaled time.
 */
#include "engine/widgets/scroll_view.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <string>

#include "engine/widgets/button.h"
#include "engine/widgets/slider.h"
#include "tests/engine/input/touch_app.h"

namespace game {
namespace {

/// Shifts its content in the middle of a drag, as a list does that recycles its items.
class ShiftingScrollView final : public ScrollView {
 public:
  // Ends the drag, moves the content by distance and starts a new drag from the remembered event.
  // It may only be called during a drag, as begin_ is empty before the first.
  void Shift(float distance) {
    PointerEventData end;
    OnEndDrag(end);
    EXPECT_FALSE(IsDragging());
    SetContentAnchoredPosition(Content()->AnchoredPosition() + Vector2(0, distance));
    // The new drag must start where the finger is now. From the old place, the way already covered
    // would count twice.
    begin_.Position = Input::Current().PrimaryPosition();
    OnBeginDrag(begin_);
  }
  void OnBeginDrag(PointerEventData& event) override {
    begin_ = event;
    ScrollView::OnBeginDrag(event);
  }

 private:
  PointerEventData begin_;
};

// The list covers x from 120 to 520 and y from 30 to 330, and can scroll by 2700.
std::string MakeListScreen(const std::string& fields) {
  return R"(
/List:
  RectTransform: {size: [400, 300]}
  Image: {}
  RectMask: {}
  ShiftingScrollView: {content: Items, verticalBar: Bar, )" +
         fields + R"(}
  /Items:
    RectTransform: {anchors: TopEdge, size: [0, 3000]}
    /Row: {RectTransform: {anchors: Fill}, Image: {}, Button: {}}
    /Volume: {RectTransform: {anchors: Top, position: [0, -200], size: [200, 20]}, Image: {}, Slider: {}}
    /Shelf:
      RectTransform: {anchors: TopEdge, position: [0, -230], size: [0, 60]}
      Image: {}
      RectMask: {}
      ScrollView: {content: Goods, horizontal: true, vertical: false}
      /Goods:
        RectTransform: {anchors: LeftEdge, size: [2000, 0]}
        /Last: {RectTransform: {anchors: Right, size: 50}, Image: {}}
/Bar:
  RectTransform: {position: [220, 0], size: [20, 300]}
  Image: {}
  Scrollbar: {handle: Handle}
  /Handle: {RectTransform: {anchors: Fill}, Image: {}}
)";
}

struct ListApp : TouchApp {
  // The class must be registered before the screen is loaded, since the YAML names it.
  explicit ListApp(const std::string& fields = "inertia: true")
      : TouchApp(MakeListScreen(fields), [](AppOptions& options) { options.Classes.Register<ShiftingScrollView>(); }) {
    Time().SetTimeScale(0);
    Get<Button>("Row").Clicked.Subscribe(this, [this] { ++Clicks; });
  }

  /// From the top end.
  float Scrolled() const { return Items.AnchoredPosition().y; }
  void SetLength(float length) { Items.SetSizeDelta({0, length}); }

  ShiftingScrollView& List = Get<ShiftingScrollView>("List");
  RectTransform& Items = Get<RectTransform>("Items");
  int Clicks = 0;
};

// Left of the slider and above the shelf, so a press here meets the row.
constexpr Vector2 ON_ROW{150, 200};
Vector2 AboveRow(float distance) { return ON_ROW + Vector2(0, distance); }

TEST(ScrollViewTest, APressOnAButtonBecomesAScrollThatStopsWhereItIsPutDown) {
  ListApp app;
  EXPECT_EQ(app.List.NormalizedPosition(), Vector2(0, 1));
  app.Player.Press(ON_ROW);
  app.Player.MoveTo(AboveRow(110));
  // The list has taken the press over, and the button no longer shows it.
  EXPECT_EQ(app.Get<Button>("Row").GetState(), Selectable::State::Normal);
  // Holding still before letting go brings the speed down to 0, so no fling follows.
  app.Player.Wait(0.1);
  app.Player.Release();
  app.Player.Wait(1);
  EXPECT_NEAR(app.Scrolled(), 100, 0.01);
  EXPECT_EQ(app.Clicks, 0);
}

TEST(ScrollViewTest, AFlingTakesItsSpeedFromTheLastMomentsAndGoesEquallyFarAtAnyFrameRate) {
  for (const double rate : {10, 30, 60, 240}) {
    ListApp app;
    app.Player.SetFrameTime(1 / rate);
    app.Player.Press(ON_ROW);
    app.Player.MoveTo(AboveRow(30), 1);
    app.Player.MoveTo(AboveRow(230), 0.2);
    app.Player.Release();
    app.Player.Wait(4);
    // The drag covers 220. The last 200 pixels took 0.2 seconds, a speed of 1000, and a speed that
    // decays by 2.5 per second coasts 1000 / 2.5 = 400 further. Averaged over the whole drag, the
    // slow first second would cut this to a fraction.
    EXPECT_NEAR(app.Scrolled(), 220 + 1000 / 2.5, 4) << rate;
    // Decay alone never reaches 0, so a small remaining speed has to be cut off.
    EXPECT_EQ(app.List.Velocity(), Vector2(0));
  }
}

TEST(ScrollViewTest, ATouchStopsAFlingWithoutClicking) {
  ListApp app;
  app.Player.Fling(ON_ROW, AboveRow(300));
  app.Player.Wait(0.1);
  // The player refuses to tap a named object while the list is moving, so the tap that catches it
  // goes to a point.
  EXPECT_THROW(app.Player.Tap("Row"), ScriptedPlayerError);
  const float caughtAt = app.Scrolled();
  app.Player.Tap(ON_ROW);
  app.Player.Wait(0.5);
  EXPECT_EQ(app.Scrolled(), caughtAt);
  EXPECT_EQ(app.Clicks, 0);
  app.Player.Tap(ON_ROW);
  EXPECT_EQ(app.Clicks, 1);
}

TEST(ScrollViewTest, ResistsBeyondAnEndAndSpringsBack) {
  ListApp app;
  app.Player.Press(ON_ROW);
  app.Player.MoveTo(AboveRow(-160));
  // The finger pulls 150 beyond the end, but the content follows only part of the way.
  EXPECT_THAT(app.Scrolled(), testing::AllOf(testing::Lt(-40), testing::Gt(-100)));
  EXPECT_GT(app.List.NormalizedPosition(VERTICAL), 1);
  app.Player.MoveTo(AboveRow(10));
  // The drag began at -10, and from there to 10 is 20. The resistance is worked out from the whole
  // pull, so going back leaves no error behind.
  EXPECT_NEAR(app.Scrolled(), 20, 0.1);
  app.Player.MoveTo(AboveRow(-160));
  app.Player.Release();
  app.Player.Wait(1.5);
  EXPECT_NEAR(app.Scrolled(), 0, 0.011);
}

TEST(ScrollViewTest, AFlingBouncesOffAnEndHoweverLongAFrameTakes) {
  for (const double frameTime : {1.0 / 60, 0.1, 5.0}) {
    ListApp app;
    app.SetLength(700);
    app.Player.Fling(ON_ROW, AboveRow(300));
    float furthest = 0;
    for (int i = 0; i < 120; ++i) {
      app.Frames(1, frameTime);
      furthest = std::max(furthest, app.Scrolled());
    }
    // The content can scroll by 400. Its position is read only at the ends of frames, so the
    // overshoot has to show there even if a frame takes 5 seconds.
    EXPECT_THAT(furthest - 400, testing::AllOf(testing::Gt(20), testing::Lt(130))) << frameTime;
    EXPECT_NEAR(app.Scrolled(), 400, 0.011);
  }
}

TEST(ScrollViewTest, CanDoWithoutElasticityAndInertia) {
  ListApp app("elastic: false, inertia: false");
  app.Player.Press(ON_ROW);
  app.Player.MoveTo(AboveRow(-100));
  EXPECT_EQ(app.Scrolled(), 0);
  app.Player.MoveTo(ON_ROW, 0.1);
  app.Player.Release();
  app.Player.Wait(1);
  // Without elasticity the pull beyond the end is forgotten, and the list follows as soon as the
  // finger turns back: all 100 pixels count. Despite the speed at release it stays there.
  EXPECT_NEAR(app.Scrolled(), 100, 0.01);
}

TEST(ScrollViewTest, TheDirectionOfADragDecidesWhoGetsIt) {
  ListApp app;
  const ScrollView& shelf = app.Get<ScrollView>("Shelf");
  const Slider& slider = app.Get<Slider>("Volume");
  const auto dragBy = [&](const char* name, Vector2 way) { app.Player.Drag(name, app.Player.Locate(name) + way); };
  dragBy("Shelf", {-170, 0});
  dragBy("Volume", {50, 20});
  EXPECT_EQ(app.Scrolled(), 0);
  dragBy("Shelf", {-10, 40});
  dragBy("Volume", {10, 40});
  // Each of the two steep drags gives the list 40 - 10 = 30.
  EXPECT_NEAR(app.Scrolled(), 60, 1);
  // The level drag moved the shelf by 160 of the 1600 it can scroll.
  EXPECT_NEAR(shelf.NormalizedPosition(HORIZONTAL), 0.1, 1e-4);
  // The level drag went 50 of 200 to the right of the middle. The steep one began on the slider
  // but left it alone, so a press takes effect only once it is no scroll.
  EXPECT_FLOAT_EQ(slider.Value(), 0.75f);
  app.Player.Tap("Volume");
  EXPECT_FLOAT_EQ(slider.Value(), 0.5f);
}

TEST(ScrollViewTest, TheWheelScrollsTheListThatRunsItsWay) {
  ListApp app;
  app.Player.TurnWheel("Shelf", {0, 3});
  EXPECT_EQ(app.Scrolled(), 0);
  app.Player.TurnWheel("Shelf", {0, -2});
  // One notch is 60 pixels. The shelf lies under the pointer but runs sideways, so the list around
  // it scrolls.
  EXPECT_EQ(app.Scrolled(), 120);

  app.List.SetEnabled(false);
  app.Player.TurnWheel("Shelf", {0, -2});
  // With no upright list to take it, the same wheel moves the shelf sideways.
  EXPECT_EQ(app.Get<RectTransform>("Goods").AnchoredPosition().x, -120);
}

TEST(ScrollViewTest, ASecondFingerNeitherMovesItNorEndsTheDrag) {
  ListApp app;
  app.Player.Press(ON_ROW);
  app.Player.MoveTo(AboveRow(30));
  app.Player.Fling(AboveRow(50), AboveRow(120));
  app.Player.MoveTo(AboveRow(40));
  // Only the first finger counts: 40 less the 10 at the start.
  EXPECT_NEAR(app.Scrolled(), 30, 0.01);
}

TEST(ScrollViewTest, ADragSurvivesGrowingContentAndBeingRestarted) {
  ListApp app;
  app.Player.Press(ON_ROW);
  app.Player.MoveTo(AboveRow(60));
  app.SetLength(4000);
  app.Player.MoveTo(AboveRow(70));
  app.List.Shift(500);
  app.Player.MoveTo(AboveRow(170), 0.1);
  // 60 from the finger, 500 from the shift and 100 from the last move. The restarted drag does not
  // use up another 10 pixels.
  EXPECT_NEAR(app.Scrolled(), 660, 0.01);
  app.List.Shift(500);
  app.Player.Release();
  // The finger moved 100 in 0.1 seconds. The jump by 500 must not count as speed, nor may the
  // restart lose what was measured.
  EXPECT_NEAR(app.List.Velocity().y, 1000, 50);
}

TEST(ScrollViewTest, ItsBarShowsAndSetsThePosition) {
  ListApp app;
  app.SetLength(1200);
  app.Frames(1);
  // A view of 300 on 1200 gives a quarter of the bar, 75, which starts at the top.
  EXPECT_EQ(GetScreenBox(app["Handle"]), (Rect{530, 255, 20, 75}));
  app.Player.Drag(Vector2(540, 260), Vector2(540, 215));
  // The handle has 300 - 75 = 225 to travel, so 45 is a fifth of the 900 that can be scrolled.
  EXPECT_NEAR(app.Scrolled(), 180, 0.01);
  app.Player.Tap(Vector2(540, 180));
  // A tap beside the handle centres it there, and 180 is the middle of the bar.
  EXPECT_NEAR(app.Scrolled(), 450, 0.01);

  app.SetLength(100000);
  app.Frames(1);
  // In proportion the handle would be 0.9 high, too small to grab, so it stops shrinking at 32.
  EXPECT_NEAR(GetScreenBox(app["Handle"]).height, 32, 0.01);
  // Content shorter than the view leaves nothing to scroll: the bar goes, and the list returns to
  // its start.
  app.SetLength(200);
  app.Player.WaitUntilGone("Bar", 0.01);
  app.Player.Wait(1.5);
  EXPECT_NEAR(app.Scrolled(), 0, 0.011);
}

TEST(ScrollViewTest, ItsPositionCanBeSetWhileItIsScaledToNothingAndIsReportedOnce) {
  ListApp app;
  int changes = 0;
  app.List.ValueChanged.Subscribe(&app, [&](Vector2) { ++changes; });
  // At this scale, a conversion through the screen would divide by zero.
  app["List"].GetTransform().SetLocalScale(Vector3(0));
  app.List.SetNormalizedPosition({0, 0});
  app.Frames(10);
  EXPECT_EQ(app.Scrolled(), 2700);
  EXPECT_EQ(changes, 1);
}

TEST(ScrollViewTest, TheScriptedPlayerScrollsThroughNestedLists) {
  ListApp app;
  // From the bottom, the player has to scroll the outer list back up and then the shelf to its far
  // right.
  app.List.SetNormalizedPosition(VERTICAL, 0);
  app.Player.ScrollTo("Last");
  const Rect shown = GetShownBox(app["Last"]);
  EXPECT_NEAR(shown.width * shown.height, 50 * 50, 1);
  EXPECT_EQ(app.Clicks, 0);
}

}  // namespace
}  // namespace game
