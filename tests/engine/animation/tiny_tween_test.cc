/*
 * Tests the progress values a tween reports, its easing, delay and completion, and what happens
 * when it is stopped. Both callbacks append to one trace, so the order of calls is checked along
 * with the numbers.
 */
#include "engine/animation/tiny_tween.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <string>

#include "tests/engine/test_app.h"

namespace game {
namespace {

struct TinyTweenTest : testing::Test {
  TestApp Client;
  Transform& Host = SceneObject::Create("Host")->GetTransform();
  std::string Trace;
  TinyTween::Progress Progress = [this](float progress) { Trace += fmt::format("{} ", progress); };
  TinyTween::Completion Done = [this] { Trace += "done"; };
};

TEST_F(TinyTweenTest, ReportsTheEasedProgressAndEndsWithExactlyOne) {
  // At half time scale, frames of 0.5 seconds advance the tween by 0.25. Ease-in squares that to
  // 0.0625, ease-out gives 1 - 0.75 * 0.75 = 0.4375. The constant easing shows that the last
  // report is 1 whatever the easing returns.
  const std::pair<TinyTween::Easing, const char*> cases[] = {
      {{}, "0 0.25 0.5 0.75 1 done"},
      {TinyTween::EaseIn, "0 0.0625 0.25 0.5625 1 done"},
      {TinyTween::EaseOut, "0 0.4375 0.75 0.9375 1 done"},
      {TinyTween::EaseInOutBezier, "0 0.15625 0.5 0.84375 1 done"},
      {[](float) { return 7.0f; }, "7 7 7 7 1 done"},
  };
  Client->GetClock().SetTimeScale(0.5f);
  for (const auto& [easing, trace] : cases) {
    Host.Start(TinyTween::Tween(1, Progress, easing, Done));
    Client.Frames(6, 0.5);
    EXPECT_EQ(std::exchange(Trace, {}), trace);
  }
}

TEST_F(TinyTweenTest, NoDurationEndsAtOnceButNoDelayStillWaits) {
  Host.Start(TinyTween::Tween(0, Progress, {}, Done));
  EXPECT_EQ(std::exchange(Trace, {}), "1 done");
  Host.Start(TinyTween::Tween(0, 0, Progress));
  EXPECT_EQ(Trace, "");
  Client.Frames(1);
  EXPECT_EQ(Trace, "1 ");
}

TEST_F(TinyTweenTest, StartsAfterItsDelayAndSkipsItsEndWhenStopped) {
  // The delay comes first and the duration second. After 1.5 seconds the tween is halfway;
  // stopping it there means neither the 1 nor the completion follows.
  const RoutineHandle tween = Host.Start(TinyTween::Tween(1, 1, Progress, {}, Done));
  Client.Frames(3, 0.5);
  tween.Stop();
  Client.Frames(3, 0.5);
  EXPECT_EQ(Trace, "0 0.5 ");
}

}  // namespace
}  // namespace game
