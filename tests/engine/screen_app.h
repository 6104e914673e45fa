#pragma once

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <cstdint>
#include <filesystem>
#include <ostream>
#include <string>

#include "base/files.h"
#include "engine/graphics/rendering.h"
#include "engine/window/window.h"
#include "tests/engine/test_app.h"
#include "tests/project_folders.h"

// After some pictures, the software OpenGL driver loses one of its own buffers. A texture or buffer that we forget
// stays in the driver's tables, so the leak sanitizer would not see it anyway.
// The decoder of sounds loses some bytes for each damaged file with several variants.
extern "C" [[gnu::used]] inline const char* __lsan_default_suppressions() {
  return "leak:swrast_dri.so\nleak:libopusfile.so";
}
// Otherwise the leak sanitizer itself sometimes crashes on the thread-local storage of libraries that are loaded late.
extern "C" [[gnu::used]] inline const char* __asan_default_options() { return "intercept_tls_get_addr=0"; }

namespace game {

/// The off-screen window that all tests of a program share.
inline Window& TestWindow() {
  // Never closed: unloading the driver would make the leak sanitizer report the driver's own tables.
  static Window* const window = new Window({"Test", {64, 64}, true});
  return *window;
}

enum class Draws { Never, ForPictures };

/// A `TestApp` with the game's and the sample's built assets, and a screen. It draws only when a picture is taken.
class ScreenApp : public TestApp {
 public:
  explicit ScreenApp(AssetFiles assets = {}, PixelSize size = {640, 360}, Draws draws = Draws::ForPictures,
                     const Setup& setup = {})
      : TestApp(assets, [&](AppOptions& options) {
          options.Screen = {size, 0, draws == Draws::Never ? nullptr : TestWindow().GetScreenOptions().Processor};
          options.MoreAssets = {BuildFolder() / "tests/engine/sample/assets", BuildFolder() / "content/assets"};
          if (setup) setup(options);
        }) {
    Rendering::Current().SetSkipsFrames(true);
  }

  /// With a name, it is also saved in build/pictures/, for people to look at.
  Picture TakePicture(const std::string& name = "") {
    const App::Scope scope(**this);
    const Picture picture = Rendering::Current().TakePicture();
    if (!name.empty()) ReplaceFile(SourceFolder() / "build/pictures" / (name + ".png"), EncodePng(picture));
    return picture;
  }
};

inline void PrintTo(Color32 color, std::ostream* stream) { *stream << fmt::format("#{:08X}", color.Pack()); }

/// Matches a pixel that is nearly 0xRRGGBB.
inline auto IsColor(uint32_t rgb, int tolerance = 3) {
  const Color32 wanted = Color32::Unpack(rgb << 8 | 0xFF);
  const auto isNear = [&](int channel) {
    return testing::AllOf(testing::Ge(channel - tolerance), testing::Le(channel + tolerance));
  };
  return testing::AllOf(testing::Field("red", &Color32::r, isNear(wanted.r)),
                        testing::Field("green", &Color32::g, isNear(wanted.g)),
                        testing::Field("blue", &Color32::b, isNear(wanted.b)));
}

}  // namespace game
