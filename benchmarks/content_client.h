#pragma once

#include <ctime>
#include <filesystem>
#include <optional>

#include "client/app/client_setup.h"
#include "client/app/folder_content.h"
#include "engine/app/app.h"
#include "engine/graphics/graphics.h"
#include "engine/window/window.h"
#include "tests/project_folders.h"
#include "tests/temporary_folder.h"

namespace game {

/// CPU time hardly depends on what else the machine is doing.
inline double GetCpuMilliseconds(clockid_t clock) {
  timespec time;
  clock_gettime(clock, &time);
  return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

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

  const std::filesystem::path Content = BuildFolder() / "content";

 private:
  TemporaryFolder folder_;
  std::optional<Window> window_;
  std::optional<App> app_;
  std::optional<App::Scope> scope_;
};

}  // namespace game
