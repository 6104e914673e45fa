/*
 * Tests that apps in one process keep their services, clock, log, globals and settings apart, and
 * how an app treats long frames and pauses. The app created last is the current one, which the
 * static helpers use, while an app makes itself current as it runs its own callbacks.
 */
#include "engine/app/app.h"

#include <gmock/gmock.h>

#include <chrono>
#include <thread>

#include "engine/app/engine_callback_service.h"
#include "tests/engine/test_app.h"

namespace game {
namespace {

using namespace std::chrono_literals;

TEST(App, SharesNothingWithAnotherAndLetsHoursPassInOneFrame) {
  TestApp first;
  const Ref<EngineCallbackService> service = &Services::Get<EngineCallbackService>();
  int fixedSteps = 0;
  service->FixedUpdateEvent.Subscribe(&first, [&] { ++fixedSteps; });
  // Runs inside the first app's frame although the second app is current by then, so the setting,
  // the global and the error must all land in the first.
  service->CallLater(8 * 3600, [] {
    App::Current().GetDevice().Settings().SetInt("woken", 1);
    App::Current().Global<int>() = 1;
    Log::Error("awake");
  });

  TestApp second;
  EXPECT_NE(&Services::Get<EngineCallbackService>(), service.Get());
  second.Frames(1, 9 * 3600);
  EXPECT_EQ(fixedSteps, 0);
  first.Frames(1, 8 * 3600);
  EXPECT_THAT(first.TakeErrors(), testing::ElementsAre("awake"));
  // The fixed steps of a single frame are capped, so eight hours don't have to be caught up step
  // by step.
  EXPECT_EQ(fixedSteps, 16);
  EXPECT_EQ(first->GetClock().UtcNow(), UtcTime(8h));
  EXPECT_EQ(Time().UtcNow(), UtcTime(9h));
  EXPECT_EQ(SecondsSinceEpoch(), 9 * 3600);
  EXPECT_EQ(second->Global<int>(), 0);
  EXPECT_EQ(first->GetDevice().Settings().GetInt("woken", 0), 1);
  EXPECT_EQ(second->GetDevice().Settings().GetInt("woken", 0), 0);
}

TEST(App, KeepsWhatItsLogHandlersLogFromOtherApps) {
  TestApp first;
  TestApp second;
  first->LogReceived.Subscribe(&first, [](LogType, const std::string&) { Log::Error("echo"); });
  first->LowMemory.Subscribe(&first, [] { Log::Info("low"); });
  first->ReportLowMemory();
  EXPECT_THAT(second.TakeErrors(), testing::IsEmpty());
}

TEST(App, LetsOnlyRealTimePassWhilePaused) {
  TestApp app;
  app->SetPaused(true);
  app.Frames(1, 100);
  app->SetPaused(false);
  Time().SetTimeScale(2);
  // Only real time includes the 100 paused seconds. This frame adds 1 unscaled second and, at
  // scale 2, 2 seconds of game time.
  app.Frames(1, 1);
  EXPECT_EQ(Time().RealTime(), 101);
  EXPECT_EQ(Time().UnscaledTime(), 1);
  EXPECT_EQ(Time().GameTime(), 2);
  EXPECT_EQ(Time().FrameCount(), 1);
}

TEST(App, SavesTheSettingsThatWereChangedForAPause) {
  TestApp app;
  app->PauseChanged.Subscribe(&app, [&](bool) { app->GetDevice().Settings().SetInt("left", 1); });
  app->SetPaused(true);
  // A second device on the same folder sees only what was stored there, so the saving has to come
  // after the pause handlers have run.
  EXPECT_EQ(Device(DeviceOptions::InFolder(app.Folder().Path(), {})).Settings().GetInt("left", 0), 1);
}

TEST(App, IsUnknownToOtherThreads) {
  const TestApp app;
  std::thread([] { EXPECT_THROW(Services::Get<EngineCallbackService>(), std::logic_error); }).join();
}

}  // namespace
}  // namespace game
