/*
 * Starts a complete client on the built content, so that a benchmark can step it frame by frame
 * and read CPU clocks around each step. The constructor does the setup in a fixed order: window,
 * options, app, scope and then the content. After that a caller may choose a quality step and run
 * frames. With a window, every frame also reads back the screen, so the driver's work counts
 * towards the frame that caused it.
 */
#pragma once

#include <ctime>
#include <filesystem>
#include <optional>
#include <utility>

#include "client/app/client_setup.h"
#include "client/app/folder_content.h"
#include "client/content/resource_manager_service.h"
#include "client/platform/settings/game_settings.h"
#include "client/platform/settings/quality_settings.h"
#include "engine/app/app.h"
#include "engine/graphics/graphics.h"
#include "engine/graphics/rendering.h"
#include "engine/window/window.h"
#include "schemas/quality_profiles.pb.h"
#include "tests/project_folders.h"
#include "tests/temporary_folder.h"

namespace game {

// The result only means something as the difference between two readings of the same clock.
inline double GetCpuMilliseconds(clockid_t clock) {
  timespec time;
  clock_gettime(clock, &time);
  return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

/// A client with the built content. Without a window, a frame is all our own work and none of the driver's.
class DrawnClient {
 public:
  explicit DrawnClient(bool isDrawn) {
    if (isDrawn) window_.emplace(WindowOptions{"Benchmark", {1280, 720}, true});
    AppOptions options;
    options.Device = DeviceOptions::InFolder(folder_.Path(), Content);
    if (window_) options.Screen = window_->GetScreenOptions();
    ServeContentFromFolder(options, Content);
    SetUpClient(options);
    scope_.emplace(app_.emplace(std::move(options)));
    app_->SetPrintsLog(false);
    LoadContentFromFolder(*app_, Content);
  }

  /// A step of the overall quality. -1 is the software renderer's profile.
  static void SetQuality(int step) {
    // Any negative step takes the last of the overrides. Other steps are indices and must be less
    // than the number of quality settings.
    const auto profiles =
        Services::Get<ResourceManagerService>().LoadConfiguration<core::DeviceQualityProfiles>()->GetAsset();
    for (IQualitySetting* setting : GameSettings::GetAll<IQualitySetting>()) {
      setting->ApplyProfile(step < 0 ? *profiles->overrides().rbegin() : profiles->qualitysettings(step), false);
    }
  }

  void Frame(double seconds) {
    app_->Frame(seconds);
    Graphics& graphics = Graphics::Current();
    if (window_) graphics.ReadPixels(graphics.ScreenTarget());  // waits for the driver
  }

  const std::filesystem::path Content = BuildFolder() / "content";

 private:
  // Destroyed in reverse order: the scope ends before its app, and the app before its window and
  // folder.
  TemporaryFolder folder_;
  std::optional<Window> window_;
  std::optional<App> app_;
  std::optional<App::Scope> scope_;
};

}  // namespace game
