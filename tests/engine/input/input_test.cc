#include "engine/input/input.h"

#include <gmock/gmock.h>

#include <string>

#include "tests/engine/test_app.h"

namespace game {
namespace {

class InputTest : public testing::Test {
 protected:
  /// Runs a frame, and lists its touches: "0 Began 10".
  std::string NextTouches() {
    app_.Frames(1);
    constexpr const char* PHASES[] = {"Began", "Moved", "Still", "Ended", "Cancelled"};
    std::string text;
    for (const Touch& touch : input_.Touches()) {
      text += (text.empty() ? "" : ", ") + std::to_string(touch.FingerId) + " " +
              PHASES[static_cast<int>(touch.Phase)] + " " + std::to_string(static_cast<int>(touch.Position.x));
    }
    return text;
  }
  void Post(int finger, TouchPhase phase, float x) { input_.Post(TouchEvent{finger, phase, {x, 5}}); }

  TestApp app_;
  Input& input_ = Input::Current();
};

TEST_F(InputTest, AFingerDoesOneThingInEachFrameAndNothingIsLost) {
  Post(0, TouchPhase::Began, 10);
  Post(1, TouchPhase::Began, 50);
  Post(0, TouchPhase::Moved, 15);
  Post(0, TouchPhase::Ended, 20);
  Post(0, TouchPhase::Began, 30);
  EXPECT_EQ(NextTouches(), "0 Began 10, 1 Began 50");
  EXPECT_EQ(NextTouches(), "0 Ended 20, 1 Still 50");
  EXPECT_EQ(NextTouches(), "1 Still 50, 0 Began 30");
  Post(1, TouchPhase::Moved, 60);
  Post(1, TouchPhase::Moved, 70);
  EXPECT_EQ(NextTouches(), "1 Moved 70, 0 Still 30");
}

TEST_F(InputTest, ThePrimaryPointerIsTheFirstFingerOrTheLeftButton) {
  Post(MOUSE_FINGER, TouchPhase::Moved, 7);
  EXPECT_EQ(NextTouches(), "");
  EXPECT_EQ(input_.PrimaryPosition().x, 7);

  Post(3, TouchPhase::Began, 10);
  Post(4, TouchPhase::Began, 50);
  app_.Frames(1);
  EXPECT_TRUE(input_.WasPrimaryPressed() && input_.IsPrimaryHeld());
  Post(3, TouchPhase::Ended, 12);
  Post(4, TouchPhase::Moved, 60);
  app_.Frames(1);
  EXPECT_TRUE(input_.WasPrimaryReleased() && !input_.IsPrimaryHeld());
  Post(4, TouchPhase::Ended, 60);
  app_.Frames(1);
  EXPECT_FALSE(input_.WasPrimaryReleased());
  EXPECT_EQ(input_.PrimaryPosition().x, 12);

  input_.Post(TouchEvent{MOUSE_FINGER, TouchPhase::Began, {1, 1}, PointerButton::Secondary});
  app_.Frames(1);
  EXPECT_FALSE(input_.IsPrimaryHeld());
}

TEST_F(InputTest, WithoutMultiTouchASecondFingerIsIgnoredUntilItLifts) {
  input_.SetMultiTouchEnabled(false);
  Post(0, TouchPhase::Began, 10);
  Post(1, TouchPhase::Began, 50);
  EXPECT_EQ(NextTouches(), "0 Began 10");
  Post(0, TouchPhase::Ended, 10);
  Post(1, TouchPhase::Moved, 60);
  EXPECT_EQ(NextTouches(), "0 Ended 10");
  Post(1, TouchPhase::Ended, 60);
  Post(1, TouchPhase::Began, 70);
  EXPECT_EQ(NextTouches(), "1 Began 70");
}

TEST_F(InputTest, PositionsFollowTheResolution) {
  Post(0, TouchPhase::Began, 100);
  EXPECT_EQ(NextTouches(), "0 Began 100");
  app_->GetScreen().SetResolution(app_->GetScreen().NativeSize() / 2);
  EXPECT_EQ(NextTouches(), "0 Still 50");
  Post(0, TouchPhase::Moved, 120);
  EXPECT_EQ(NextTouches(), "0 Moved 60");
}

TEST_F(InputTest, KeysArePressedForOneFrameAndReleasedWithTheFocus) {
  input_.Post(KeyEvent{Key::Escape, KeyAction::Down});
  input_.Post(KeyEvent{Key::Escape, KeyAction::Up});
  input_.Post(KeyEvent{Key::W, KeyAction::Down, {.Shift = true}});
  app_.Frames(1);
  EXPECT_TRUE(input_.WasBackPressed() && input_.WasKeyReleased(Key::Escape) && !input_.IsKeyHeld(Key::Escape));
  EXPECT_TRUE(input_.Modifiers().Shift);

  input_.Post(KeyEvent{Key::W, KeyAction::Repeat, {.Shift = true}});
  app_.Frames(1);
  EXPECT_FALSE(input_.WasBackPressed() || input_.WasKeyPressed(Key::W));
  EXPECT_TRUE(input_.IsKeyHeld(Key::W));

  app_->SetFocus(false);
  app_.Frames(1);
  EXPECT_TRUE(input_.WasKeyReleased(Key::W));
  EXPECT_FALSE(input_.IsKeyHeld(Key::W) || input_.WasKeyReleased(Key::A) || input_.Modifiers().Shift);
}

TEST_F(InputTest, KeysThatBelongToATextAreNoShortcuts) {
  input_.StartTextEntry({});
  input_.Post(KeyEvent{Key::Escape, KeyAction::Down});
  app_.Frames(1);
  EXPECT_FALSE(input_.WasBackPressed());
}

}  // namespace
}  // namespace game
