// Opens the sample scene of the engine's tests in a window.
#include <exception>
#include <iostream>
#include <utility>

#include "engine/window/window.h"
#include "tests/engine/sample/sample_components.h"
#include "tests/project_folders.h"
#include "tests/temporary_folder.h"

int main() {
  using namespace game;
  try {
    // The window comes first because the options take their screen from it. The locals go in
    // reverse order, so the app is gone before its folder and its window.
    Window window({"Sample"});
    const TemporaryFolder folder;
    AppOptions options;
    options.Device = DeviceOptions::InFolder(folder.Path(), BuildFolder() / "content");
    options.Screen = window.GetScreenOptions();
    options.Audio = AudioTarget::Device;
    options.MoreAssets = {BuildFolder() / "tests/engine/sample/assets"};
    SetUpSample(options);
    App app(std::move(options));
    window.Run(app);
  } catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    // A failed start or an error while running ends with a message and a nonzero exit code.
    return 1;
  }
}
