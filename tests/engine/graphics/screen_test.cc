/*
 * Checks how the drawing size follows the wanted density and the window, and how requests to keep
 * the screen awake are counted.
 */
#include "engine/app/screen_timeout_manager.h"
#include "engine/graphics/screen_utils.h"
#include "tests/engine/test_app.h"

namespace game {
namespace {

TEST(ScreenUtils, LowersTheResolutionButNeverRaisesIt) {
  struct Row {
    float NativeDpi;
    int WantedDpi;
    PixelSize Size;
    float Dpi;
  };
  // 100 of 320 dpi gives 600 by 337.5, rounded to 338, and 320 * 338 / 1080 is 100.15. With a
  // native value of 0 the size stays and lengths count as 400 dpi.
  for (const Row& row : {Row{400, 200, {960, 540}, 200}, Row{400, 800, {1920, 1080}, 400},
                         Row{320, 100, {600, 338}, 100.15f}, Row{0, 200, {1920, 1080}, 400}}) {
    TestApp app({}, [&](AppOptions& options) { options.Screen = {{1920, 1080}, row.NativeDpi}; });
    ScreenUtils::SetDpi(row.WantedDpi);
    EXPECT_EQ(CurrentScreen().Size(), row.Size) << row.WantedDpi;
    EXPECT_NEAR(ScreenUtils::CentimeterToPixels(2.54f), row.Dpi, 0.01) << row.WantedDpi;
  }
}

TEST(Screen, KeepsItsShareOfAWindowThatIsResized) {
  TestApp app;
  int resizes = 0;
  CurrentScreen().Resized.Subscribe(&app, [&] { ++resizes; });
  ScreenUtils::SetResolution(640, 360);
  CurrentScreen().SetNativeSize({2000, 1000});
  // An empty size is ignored: it keeps the last size and raises no signal.
  CurrentScreen().SetNativeSize({0, 0});
  EXPECT_EQ(CurrentScreen().Size(), PixelSize(1000, 500));
  EXPECT_EQ(resizes, 2);
}

TEST(ScreenTimeoutManager, KeepsTheScreenAwakeUntilTheLastHolderLeaves) {
  TestApp app;
  std::string states;
  // The first call releases what nobody holds. It must not count below zero, or the next request
  // would have no effect.
  for (const char call : std::string("-++--")) {
    call == '+' ? ScreenTimeoutManager::RegisterKeepAwake() : ScreenTimeoutManager::UnregisterKeepAwake();
    states += app->GetDevice().StandIns().System.WantsToStayAwake() ? '1' : '0';
  }
  EXPECT_EQ(states, "01110");
}

}  // namespace
}  // namespace game
