#pragma once

#include <ctime>
#include <filesystem>
#include <optional>
#include <thread>

#include "client/app/client_setup.h"
#include "client/app/folder_content.h"
#include "client/content/resource_manager_service.h"
#include "client/platform/settings/game_settings.h"
#include "client/platform/settings/quality_settings.h"
#include "engine/app/app.h"
#include "engine/graphics/graphics.h"
#include "engine/window/window.h"
#include "schemas/quality_profiles.pb.h"
#include "tests/project_folders.h"
#include "tests/temporary_folder.h"

namespace game {

/// CPU time hardly depends on what else the machine is doing.
inline double GetCpuMilliseconds(clockid_t clock) {
  timespec time;
  clock_gettime(clock, &time);
  return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

/// Tells how long something would take if no other program ran: the driver without a graphics card draws on all cores.
class Stopwatch {
 public:
  double Milliseconds() const {
    const double own = GetCpuMilliseconds(CLOCK_THREAD_CPUTIME_ID) - ownStart_;
    const double all = GetCpuMilliseconds(CLOCK_PROCESS_CPUTIME_ID) - allStart_;
    return own + (all - own) / std::thread::hardware_concurrency();
  }

 private:
  double ownStart_ = GetCpuMilliseconds(CLOCK_THREAD_CPUTIME_ID);
  double allStart_ = GetCpuMilliseconds(CLOCK_PROCESS_CPUTIME_ID);
};

/// A client that has the game's content, but no server. Without a window, a frame is all our own work and none of the
/// driver's.
class ContentClient {
 public:
  explicit ContentClient(bool isDrawn) {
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

  void Frame(double seconds) {
    app_->Frame(seconds);
    Graphics& graphics = Graphics::Current();
    if (window_) graphics.ReadPixels(graphics.ScreenTarget());  // waits for the driver
  }

  /// A step of the overall quality. -1 is the software renderer's profile.
  static void SetQuality(int step) {
    const auto profiles =
        Services::Get<ResourceManagerService>().LoadConfiguration<core::DeviceQualityProfiles>()->GetAsset();
    for (IQualitySetting* setting : GameSettings::GetAll<IQualitySetting>()) {
      setting->ApplyProfile(step < 0 ? *profiles->overrides().rbegin() : profiles->qualitysettings(step), false);
    }
  }

  const std::filesystem::path Content = BuildFolder() / "content";

 private:
  TemporaryFolder folder_;
  std::optional<Window> window_;
  std::optional<App> app_;
  std::optional<App::Scope> scope_;
};

}  // namespace game
