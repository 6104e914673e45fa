// Opens a scene in a window, for those who make models and their clips.
#include <string>

#include "base/command_line.h"
#include "base/files.h"
#include "client/app/client_setup.h"
#include "engine/app/app.h"
#include "engine/window/window.h"

namespace game {
namespace {

constexpr const char* HELP = R"(Usage: show_scene CONTENT SCENE [OPTIONS]

Opens a scene of the built CONTENT in a window, without a server:

  developer/model_inspector.yaml  all units on a turntable
  developer/move_speed.yaml       a unit that walks, and a slider for the speed of its clip

  --assets FOLDER  more YAML assets, such as a changed copy of a scene
)";

void Run(CommandLine arguments) {
  const std::filesystem::path content = arguments.Text();
  AppOptions options;
  options.Scenes = {arguments.Text()};
  while (arguments.NextOption()) {
    if (arguments.Is("--assets")) {
      options.MoreAssets.push_back(arguments.Text());
    } else {
      arguments.RefuseOption();
    }
  }
  Window window({.Title = options.Scenes[0]});
  options.Device = DeviceOptions::InFolder(content.parent_path() / "picture_device", content);
  options.Screen = window.GetScreenOptions();
  SetUpClient(options);
  App app(std::move(options));
  app.GetTranslations().ImportCsv(ReadFile(content / "localization.csv"), "localization.csv");
  window.Run(app);
}

}  // namespace
}  // namespace game

int main(int argc, char** argv) { return game::RunProgram(argc, argv, game::HELP, game::Run); }
