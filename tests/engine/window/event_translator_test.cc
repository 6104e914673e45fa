/*
 * Feeds hand-made SDL events to the translator and checks what Input and the app make of them.
 * Send() translates one event and runs one frame, so each state that lasts for a single frame must
 * be checked before the next send. The window has half as many points as pixels each way, which
 * shows whether positions are converted.
 */
#include "engine/window/event_translator.h"

#include <SDL2/SDL_events.h>
#include <gmock/gmock.h>

#include <cstdint>

#include "engine/input/input.h"
#include "tests/engine/test_app.h"

namespace game {
namespace {

class EventTranslatorTest : public testing::Test {
 protected:
  // A dense display.
  EventTranslatorTest() { translator_.SetWindowSize({640, 360}, {1280, 720}); }

  void Send(const SDL_Event& event) {
    translator_.Translate(event);
    app_.Frames(1);
  }
  void SendButton(uint32_t type, uint8_t button, int x, int y) {
    // Naming the member clears that part of the union. The type shares its memory and must be set
    // afterwards.
    SDL_Event event{.button = {}};
    event.type = type;
    event.button.button = button;
    event.button.x = x;
    event.button.y = y;
    Send(event);
  }
  void SendFinger(uint32_t type, int64_t id) {
    SDL_Event event{.tfinger = {}};
    event.type = type;
    event.tfinger.fingerId = id;
    // SDL gives finger positions as fractions of the window.
    event.tfinger.x = event.tfinger.y = 0.25f;
    Send(event);
  }
  void SendWindow(uint8_t what) {
    SDL_Event event{.window = {}};
    event.type = SDL_WINDOWEVENT;
    event.window.event = what;
    Send(event);
  }

  TestApp app_;
  Input& input_ = Input::Current();
  EventTranslator translator_;
};

TEST_F(EventTranslatorTest, TheMouseIsOneFingerThatMayLeaveTheWindow) {
  SendButton(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_LEFT, 100, 0);
  // The middle of the point counts, and y is turned upwards: 100.5 * 2 = 201 and 720 - 0.5 * 2 =
  // 719.
  EXPECT_EQ(input_.PrimaryPosition(), Vector2(201, 719));
  SendButton(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_RIGHT, 100, 0);
  SendButton(SDL_MOUSEBUTTONUP, SDL_BUTTON_RIGHT, 100, 0);
  SendWindow(SDL_WINDOWEVENT_LEAVE);
  // Neither the right button nor leaving the window ends the left button's press.
  EXPECT_TRUE(input_.IsPrimaryHeld());
  SendButton(SDL_MOUSEBUTTONUP, SDL_BUTTON_LEFT, -50, 0);
  EXPECT_TRUE(input_.WasPrimaryReleased());
  // The position outlasts the release by a frame, so that the release still has a place.
  app_.Frames(1);
  EXPECT_FALSE(input_.MousePosition());
}

TEST_F(EventTranslatorTest, FingersGetTheLowestFreeId) {
  // This id does not fit in 32 bits.
  SendFinger(SDL_FINGERDOWN, 1LL << 40);
  SendFinger(SDL_FINGERDOWN, 77);
  SendFinger(SDL_FINGERUP, 1LL << 40);
  SendFinger(SDL_FINGERDOWN, 78);
  // 77 got 1 while 0 was taken, and 78 gets the 0 that was freed. The older touch stays first.
  EXPECT_THAT(input_.Touches(),
              testing::ElementsAre(testing::Field(&Touch::FingerId, 1), testing::Field(&Touch::FingerId, 0)));
  EXPECT_EQ(input_.Touches().at(0).Position, Vector2(320, 540));
}

TEST_F(EventTranslatorTest, LettersGoByTheLayoutUnlessItHasAnotherScript) {
  // The key at Q types "a" on a French layout and counts as A. On a Russian one it types a
  // Cyrillic letter, so its place decides.
  for (const auto& [symbol, key] : {std::pair<int, Key>{'a', Key::A}, {0x439, Key::Q}}) {
    SDL_Event event{.key = {}};
    event.type = SDL_KEYDOWN;
    event.key.keysym = {SDL_SCANCODE_Q, symbol, KMOD_RCTRL, 0};
    Send(event);
    EXPECT_TRUE(input_.WasKeyPressed(key));
    EXPECT_EQ(input_.Modifiers(), KeyModifiers{.Control = true});
  }
}

TEST_F(EventTranslatorTest, OnlyMinimisingTakesTheFocusButAnotherWindowEndsAPress) {
  SendButton(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_LEFT, 1, 1);
  SendWindow(SDL_WINDOWEVENT_FOCUS_LOST);
  EXPECT_EQ(input_.Touches().at(0).Phase, TouchPhase::Cancelled);
  EXPECT_TRUE(app_->HasFocus());
  SendWindow(SDL_WINDOWEVENT_MINIMIZED);
  EXPECT_FALSE(app_->HasFocus());
  SendWindow(SDL_WINDOWEVENT_RESTORED);
  EXPECT_TRUE(app_->HasFocus());
  Send({.type = SDL_QUIT});
  EXPECT_FALSE(app_->IsRunning());
}

TEST_F(EventTranslatorTest, AWindowThatIsClosedLetsScreensSaveWhileTheClientStillRuns) {
  bool couldSave = false;
  // Quitting must announce the pause while IsRunning() is still true.
  app_->PauseChanged.Subscribe(&app_, [&](bool isPaused) { couldSave = isPaused && app_->IsRunning(); });
  Send({.type = SDL_QUIT});
  EXPECT_TRUE(couldSave);
}

}  // namespace
}  // namespace game
