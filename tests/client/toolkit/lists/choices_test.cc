#include "client/toolkit/lists/animated_slideshow.h"
#include "client/toolkit/lists/option_box.h"
#include "client/toolkit/lists/sortable_column.h"
#include "client/toolkit/unused/masked_tabs.h"
#include "client/toolkit/unused/slideshow.h"
#include "engine/animation/animator.h"
#include "engine/widgets/slider.h"
#include "tests/client/toolkit/page_app.h"

namespace game {
namespace {

TEST(OptionBoxTest, StepsInACircleAndClampsWhatCodeSets) {
  PageApp app("/Box: {use: kit/option_box.yaml}");
  OptionBox& box = app.Get<OptionBox>("Box");
  std::vector<int> values;
  box.ValueChanged.Subscribe(&app, [&](int value) { values.push_back(value); });
  app.Player.Tap("Next");
  EXPECT_FALSE(app.Get<Image>("Icon").IsEnabled());

  box.SetOptions({{"a"}, {"b"}, {"c"}});
  for (const char* button : {"Previous", "Next", "Box"}) app.Player.Tap(button);
  box.SetValue(7);
  EXPECT_THAT(values, testing::ElementsAre(2, 0, 1, 2));

  // It steps on from the option that it shows.
  box.SetOptions({{"a"}, {"b"}});
  EXPECT_EQ(app.Get<Label>("Text").Text(), "b");
  app.Player.Tap("Next");
  EXPECT_EQ(box.Value(), 0);

  box.SetInteractable(false);
  app.Player.Tap("Next");
  EXPECT_EQ(box.Value(), 0);
}

TEST(SortableColumnTest, CyclesAndSwitchesTheOthersOff) {
  using enum SortableColumn::State;
  PageApp app(R"(
/Headings:
  use: kit/columns.yaml
  /Name: {use: kit/column.yaml, LayoutElement: {flexible: 1}}
  /Rating: {use: kit/column.yaml, LayoutElement: {flexible: 1}, SortableColumn: {changeOrder: DescendingThenAscending}}
)");
  SortableColumnGroup& group = app.Get<SortableColumnGroup>("Headings");
  std::vector<SortableColumn::State> states;
  for (const char* name : {"Name", "Rating"}) {
    app.Get<SortableColumn>(name).ValueChanged.Subscribe(&app, [&](auto state) { states.push_back(state); });
  }
  const auto tap = [&](const char* name, int times) {
    for (int i = 0; i < times; ++i) app.Player.Tap(name);
    return std::exchange(states, {});
  };
  EXPECT_THAT(tap("Name", 3), testing::ElementsAre(Ascending, Descending, Ascending));
  EXPECT_THAT(tap("Rating", 3), testing::ElementsAre(Off, Descending, Ascending, Descending));
  EXPECT_EQ(app.Find("Name").GetComponentInChildren<Image>()->GetColor().a, 0);
  EXPECT_EQ(app.Find("Rating").GetComponentInChildren<Image>()->GetColor().a, 1);

  group.SetAllSortableColumnsOff();
  EXPECT_FALSE(group.AnySortableColumnSet() || group.AllowSwitchOff);
  group.AllowSwitchOff = true;
  states.clear();
  EXPECT_THAT(tap("Name", 4), testing::ElementsAre(Ascending, Descending, Off, Ascending));

  app.Find("Name").SetActive(false);
  EXPECT_THROW(group.NotifySortableColumnSet(app.Get<SortableColumn>("Name")), std::invalid_argument);
}

TEST(MaskedTabsTest, AnImageOnTheBarItselfGivesNoWindow) {
  PageApp app("/Bar: {RectTransform: {}, Image: {}, MaskedTabs: {}}");
  app.Get<MaskedTabs>("Bar").SetMaskPosition({100, 50, 0});
  EXPECT_THAT(app.Find("Bar").Children(), testing::IsEmpty());
}

TEST(SlideshowTest, TellsTheSlidesTheDirectionAndFollowsItsSlider) {
  PageApp app(R"(
/Show:
  Slideshow: {slides: [A, B, C]}
  /A: &slide {RectTransform: {}, CanvasGroup: {}, Animator: {controller: kit/transitions/slide.yaml}, Slide: {}}
  /B: *slide
  /C: *slide
  /Chooser: {RectTransform: {}, Slider: {}, SlideshowSlider: {slideshow: Show}}
)");
  Slideshow& show = app.Get<Slideshow>("Show");
  int changes = 0;
  show.SlideChanged.Subscribe(&app, [&] { ++changes; });
  const auto states = [&] {
    app.Player.Wait(0.5);
    std::vector<std::string_view> names;
    for (const char* slide : {"A", "B", "C"}) names.push_back(app.Get<Animator>(slide).CurrentStateName());
    return names;
  };
  states();
  show.SetCurrent(9);
  show.Next();
  EXPECT_THAT(states(), testing::ElementsAre("OutToLeft", "Hidden", "InFromRight"));
  EXPECT_EQ(app.Get<Slider>("Chooser").Value(), 2);
  app.Get<Slider>("Chooser").SetValue(1);
  EXPECT_THAT(states(), testing::ElementsAre("OutToLeft", "InFromLeft", "OutToRight"));
  EXPECT_EQ(changes, 2);
}

TEST(AnimatedSlideshowTest, WaitsAtPausePointsAndSkipsWhatWasSeen) {
  ClientApp app(
      {{"clip.yaml", "AnimationClip: {length: 4, events: [[1, PauseAtEvent], [2, PauseAtEvent], [3, PauseAtEvent]]}"},
       {"states.yaml", "AnimatorController: {states: {Story: {clip: clip.yaml}}}"},
       {"story.yaml", "Animator: {controller: states.yaml}\nAnimatedSlideshow: {clip: clip.yaml}"}},
      {.Drawing = Draws::Never, .LoadsContent = false});
  const Ref<AnimatedSlideshow> story = app.Spawn("story.yaml")->GetComponent<AnimatedSlideshow>();
  using Step = void (AnimatedSlideshow::*)();
  constexpr Step CONTINUE = &AnimatedSlideshow::Continue, BACK = &AnimatedSlideshow::Back;
  const struct {
    Step Do;
    int Frames;
    float Time;
  } steps[] = {{BACK, 25, 0.5f}, {CONTINUE, 25, 1}, {BACK, 25, 1},        {CONTINUE, 80, 2},
               {BACK, 25, 1},    {CONTINUE, 25, 2}, {CONTINUE, 25, 2.5f}, {CONTINUE, 1, 3}};
  for (const auto& step : steps) {
    ((*story).*step.Do)();
    app.Frames(step.Frames);
    EXPECT_NEAR(story->GetComponent<Animator>()->CurrentNormalizedTime() * 4, step.Time, 0.025) << &step - steps;
  }

  story->Continue();
  EXPECT_THAT(app.TakeErrors(), testing::ElementsAre("[SLIDESHOW] Unable to close slideshow. Event channel not set."));
  const auto channel = std::make_shared<EventChannel>();
  std::string sent;
  channel->EventFired.Subscribe(&app, [&](const std::string& name, const EventData&) { sent = name; });
  story->RegisterEventChannel(channel);
  story->Continue();
  EXPECT_EQ(sent, "Complete");
}

TEST(CarouselAnimatorTest, GivesThePlaceInTheViewportOrOnTheScreen) {
  PageApp app(R"(
/View:
  RectTransform: {position: [100, 0], size: 400}
  ScrollView: {}
  /Middle:
    <<: &item {EvaluatedScale: {scalingCurve: {linear: [[-1, 1], [1, 3]]}}, CarouselAnimator: {elements: [.]}}
    RectTransform: {}
  /Left: {<<: *item, RectTransform: {position: [-100, 0]}}
/Free: {<<: *item, RectTransform: {position: [320, 0]}}
)");
  EXPECT_FLOAT_EQ(app.RectOf("Middle").LocalScale().x, 2);
  EXPECT_FLOAT_EQ(app.RectOf("Left").LocalScale().x, 1.5);
  EXPECT_FLOAT_EQ(app.RectOf("Free").LocalScale().x, 2.5);
}

}  // namespace
}  // namespace game
