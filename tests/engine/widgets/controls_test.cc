/*
 * Drives a button, a group of toggles and two sliders with scripted fingers and keys, and checks
 * what they report and how they look. A fixture for each kind of control loads a small YAML
 * screen, then subscribes to the events and records them for the tests to compare. Since the
 * handlers are attached after loading, nothing that happens while the screen loads is in the
 * record.
 */
#include <gmock/gmock.h>

#include <cmath>
#include <string>
#include <utility>
#include <vector>

#include "engine/animation/animator.h"
#include "engine/canvas/image.h"
#include "engine/widgets/button.h"
#include "engine/widgets/slider.h"
#include "engine/widgets/toggle.h"
#include "tests/engine/input/touch_app.h"

namespace game {
namespace {

using testing::ElementsAre;

// The states differ in the red channel alone: 1 normal, 0.75 hovered, 0.5 pressed, 0.25 disabled.
// Brightness() can therefore tell them apart, and a value in between means that a fade is running.
class ButtonTest : public testing::Test {
 protected:
  ButtonTest() {
    button_.Clicked.Subscribe(&app_, [this] { ++clicks_; });
  }
  float Brightness() { return app_.Get<Image>("Go").Tint().r; }

  TouchApp app_{R"(
/Panel:
  RectTransform: {anchors: Fill}
  CanvasGroup: {}
  /Go:
    RectTransform: {size: 100}
    Image: {}
    Animator: {}
    Button: {animates: true, colors: {hovered: [.75, 1, 1, 1], pressed: [.5, 1, 1, 1], disabled: [.25, 1, 1, 1]}}
)"};
  // These references are taken from app_, which must stay declared before them.
  ScriptedPlayer& player_ = app_.Player;
  Button& button_ = app_.Get<Button>("Go");
  Animator& animator_ = app_.Get<Animator>("Go");
  int clicks_ = 0;
};

TEST_F(ButtonTest, ShowsThePressWhileTheFingerIsOverItEvenWithTimeStopped) {
  // With the time scale at 0, the fades below can only finish if they run on unscaled time.
  Time().SetTimeScale(0);
  player_.Press("Go", MOUSE_FINGER);
  EXPECT_EQ(Brightness(), 0.5f);
  EXPECT_TRUE(animator_.GetBool("Pressed"));

  player_.MoveTo(Vector2(10, 10), 0, MOUSE_FINGER);
  // Sliding off starts a gradual fade, while coming back shows the full pressed colour at once.
  EXPECT_THAT(Brightness(), testing::AllOf(testing::Gt(0.5f), testing::Lt(1.0f)));
  EXPECT_FALSE(animator_.GetBool("Pressed"));
  player_.MoveTo("Go", 0, MOUSE_FINGER);
  EXPECT_EQ(Brightness(), 0.5f);

  player_.Release(MOUSE_FINGER);
  player_.Wait(0.2);
  EXPECT_EQ(Brightness(), 0.75f);
  EXPECT_TRUE(animator_.GetBool("Hovered"));
  EXPECT_EQ(clicks_, 1);
  player_.PressKey(Key::Enter);
  EXPECT_EQ(clicks_, 2);
}

TEST_F(ButtonTest, ACanvasGroupDisablesItEvenDuringAPress) {
  player_.Press("Go");
  app_.Get<CanvasGroup>("Panel").SetInteractable(false);
  player_.Release();
  player_.Tap(player_.Locate("Go"));
  player_.PressKey(Key::Enter);
  player_.Wait(0.2);
  EXPECT_EQ(clicks_, 0);
  EXPECT_EQ(Brightness(), 0.25f);
  EXPECT_TRUE(animator_.GetBool("Disabled"));

  // Outside the panel its group no longer counts, and the state follows without a frame in
  // between.
  app_["Go"].SetParent(app_.Root.Get());
  EXPECT_FALSE(animator_.GetBool("Disabled"));
}

TEST_F(ButtonTest, IsNotLeftPressedOrSelectedByBeingHidden) {
  player_.Press("Go");
  // The release comes while the button is hidden and cannot reach it, so hiding must itself drop
  // the press.
  app_["Go"].SetActive(false);
  player_.Release();
  app_["Go"].SetActive(true);
  EXPECT_EQ(Brightness(), 1);
  EXPECT_FALSE(animator_.GetBool("Pressed") || button_.IsSelected());
  player_.Tap("Go");
  EXPECT_EQ(clicks_, 1);
}

TEST_F(ButtonTest, IgnoresTheSecondaryButton) {
  for (const TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended}) {
    Input::Current().Post(TouchEvent{MOUSE_FINGER, phase, {320, 180}, PointerButton::Secondary});
  }
  app_.Frames(2);
  EXPECT_EQ(clicks_, 0);
}

// A and C are both set to on, which goes unnoticed while C is inactive. Changes are noted as name
// and sign: "A-B+" means that A went off before B came on.
class ToggleTest : public testing::Test {
 protected:
  ToggleTest() {
    for (const std::string name : {"A", "B", "C"}) {
      app_.Get<Toggle>(name).ValueChanged.Subscribe(&app_,
                                                    [this, name](bool isOn) { changes_ += name + (isOn ? "+" : "-"); });
    }
  }
  std::string TakeChanges() { return std::exchange(changes_, ""); }

  TouchApp app_{R"(
/Tabs:
  RectTransform: {}
  ToggleGroup: {}
  /A: {RectTransform: {position: [-100, 0], size: 50}, Image: {}, Toggle: {group: Tabs, isOn: true}}
  /B:
    RectTransform: {size: 50}
    Image: {}
    Toggle: {group: Tabs, mark: Tick}
    /Tick: {}
  /C: {active: false, RectTransform: {position: [100, 0], size: 50}, Image: {}, Toggle: {group: Tabs, isOn: true}}
)"};
  ScriptedPlayer& player_ = app_.Player;
  std::string changes_;
};

TEST_F(ToggleTest, AGroupKeepsExactlyOneOn) {
  EXPECT_FALSE(app_["Tick"].IsActive());
  player_.Tap("B");
  EXPECT_EQ(TakeChanges(), "A-B+");
  EXPECT_TRUE(app_["Tick"].IsActive());
  player_.Tap("B");
  // A tap on the one that is on leaves it on but still reports it. SetOn(true) in the same state
  // reports nothing.
  EXPECT_EQ(TakeChanges(), "B+");
  app_.Get<Toggle>("B").SetOn(true);
  EXPECT_EQ(TakeChanges(), "");

  app_["C"].SetActive(true);
  // C wakes up switched on while B is on, and the newcomer gives way.
  EXPECT_EQ(TakeChanges(), "C-");
  app_["B"].SetActive(false);
  player_.Tap("C");
  EXPECT_EQ(TakeChanges(), "B-C+");

  app_.Get<ToggleGroup>("Tabs").SetAllowsSwitchOff(true);
  player_.Tap("C");
  EXPECT_EQ(TakeChanges(), "C-");
}

TEST_F(ToggleTest, AHandlerMayChooseAnotherOrDestroyTheGroup) {
  app_["C"].SetActive(true);
  TakeChanges();
  app_.Get<Toggle>("A").ValueChanged.Subscribe(&app_, [&](bool) { app_.Get<Toggle>("C").SetOn(true); });
  player_.Tap("B");
  // B is already on when A reports going off. A's handler then turns C on, which turns B off
  // again, so B's own "B+" is never sent.
  EXPECT_EQ(TakeChanges(), "A-B-C+");

  app_.Get<Toggle>("C").ValueChanged.Subscribe(&app_, [&](bool) { app_["Tabs"].DestroyImmediate(); });
  player_.Tap("B");
  // The fixture subscribed to C first, so "C-" is noted before the group is destroyed. B goes with
  // it and reports nothing.
  EXPECT_EQ(TakeChanges(), "C-");
}

TEST_F(ToggleTest, OneThatHasLeftItsGroupIsOnItsOwn) {
  app_.Get<Toggle>("B").SetGroup(nullptr);
  player_.Tap("B");
  player_.Tap("B");
  EXPECT_EQ(TakeChanges(), "B+B-");
}

class SliderTest : public testing::Test {
 protected:
  SliderTest() {
    slider_.ValueChanged.Subscribe(&app_, [this](float value) { values_.push_back(value); });
  }

  // The track runs from x = 220 to 420.
  TouchApp app_{R"(
/Volume:
  RectTransform: {size: [200, 20]}
  Image: {}
  Slider: {max: 100, value: 50, wholeNumbers: true, fill: Fill, handle: Knob}
  /Fill: {RectTransform: {anchors: Fill}, Image: {}}
  /Knob: {RectTransform: {size: 40}, Image: {}}
/Health:
  RectTransform: {anchors: Left, size: [20, 200]}
  Image: {}
  Slider: {vertical: true, fill: Blood}
  /Blood: {RectTransform: {anchors: Fill}, Image: {type: Filled}}
)"};
  ScriptedPlayer& player_ = app_.Player;
  Slider& slider_ = app_.Get<Slider>("Volume");
  std::vector<float> values_;
};

TEST_F(SliderTest, JumpsToAPressButNotWhenItsHandleIsTaken) {
  player_.Press(Vector2(335, 180));
  player_.MoveTo(Vector2(339, 180), 0);
  player_.MoveTo(Vector2(900, 0), 0);
  player_.Release();
  player_.Tap(Vector2(270, 180));
  // The handle covers 300 to 340, so the press at 335 changes nothing and keeps its distance of 15
  // from the middle: 339 - 15 - 220 is 104 of 200, or 52. Far outside, the value stops at 100. The
  // tap at 270 misses the handle and jumps to 50 of 200, or 25.
  EXPECT_THAT(values_, ElementsAre(52, 100, 25));
  EXPECT_EQ(player_.Locate("Knob"), Vector2(270, 180));
  EXPECT_EQ(GetScreenBox(app_["Fill"]), (Rect{220, 170, 50, 20}));

  player_.Tap(Vector2(10, 230));
  // The vertical track runs from y = 80 to 280, so 230 is 150 of 200.
  EXPECT_EQ(app_.Get<Image>("Blood").FillAmount(), 0.75f);
}

TEST_F(SliderTest, ATapAnywhereTurnsASwitch) {
  slider_.SetMax(1);
  values_.clear();
  for (const float x : {240.0f, 220.0f, 225.0f, 400.0f}) player_.Drag(Vector2(x, 180), Vector2(x + 4, 181));
  // With only 0 and 1 to choose from, each tap flips the value wherever it lands: 220 is the low
  // end, yet it turns the switch on. Moving by 4 pixels still counts as a tap.
  EXPECT_THAT(values_, ElementsAre(0, 1, 0, 1));
}

TEST_F(SliderTest, KeepsItsValueWithinItsLimits) {
  slider_.SetValue(50.4f);
  slider_.SetMax(4);
  slider_.SetNormalizedValue(0.7f);
  slider_.SetValue(NAN);
  slider_.SetMin(4);
  // 50.4 rounds to the present 50 and is not reported. Then 50 is cut to 4, 0.7 of 4 is 2.8 and
  // rounds to 3, and NAN becomes the minimum. With both limits at 4 the range is empty, and the
  // normalized value is 0 instead of a division by zero.
  EXPECT_THAT(values_, ElementsAre(4, 3, 0, 4));
  EXPECT_EQ(slider_.NormalizedValue(), 0);
}

}  // namespace
}  // namespace game
