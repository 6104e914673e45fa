/*
 * Draws a picture in a child process whose cache directory is on a full disk, and expects a normal
 * exit.
 */
#include <cstdlib>

#include "tests/engine/sample/sample_components.h"
#include "tests/engine/screen_app.h"
#include "tests/small_disk.h"

namespace game {
namespace {

/// Ends the process.
void DrawOnSmallDisk(bool isFullFromTheStart) {
  {
    // The inner block unmounts the disk before _Exit, which runs no destructors.
    const SmallDisk disk(64 << 10);
    setenv("XDG_CACHE_HOME", disk.Path().c_str(), 1);
    if (isFullFromTheStart) disk.Fill();
    TestWindow();
    // The window may have written its first files, so the disk is filled again before drawing.
    disk.Fill();
    ScreenApp({}, {640, 360}, Draws::ForPictures, SetUpSample).TakePicture();
  }
  std::_Exit(0);
}

TEST(ShaderCache, CostsNothingButTimeWhenTheDiskIsFull) {
  if (!SmallDisk(64).IsMounted()) GTEST_SKIP() << "This machine allows no mounts.";
  GTEST_FLAG_SET(death_test_style, "threadsafe");  // the driver has threads
  for (const bool isFullFromTheStart : {true, false}) {
    EXPECT_EXIT(DrawOnSmallDisk(isFullFromTheStart), testing::ExitedWithCode(0), "");
  }
}

}  // namespace
}  // namespace game
