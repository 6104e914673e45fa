// The game.
#include <fmt/format.h>

#include <chrono>
#include <random>
#include <string>
#include <utility>

#include "base/command_line.h"
#include "client/app/client_setup.h"
#include "client/app/release.h"
#include "client/app/tour.h"
#include "client/connection/set_up.h"
#include "client/menus/boot/scenes.h"
#include "engine/app/app.h"
#include "engine/window/window.h"
#include "protocol/client_settings.h"

namespace game {
namespace {

constexpr const char* HELP = R"(Usage: siege CONTENT SERVER [OPTIONS]

Opens the game. CONTENT is the folder of the built content, and SERVER the file client.json that the server writes into
its data folder, or tester.json for the testers' menu. ./play does all that for you.

  --device NAME   plays as another phone, with an account of its own
  --tour FOLDER   lets the scripted player go through the game off screen, and leaves pictures in that folder
)";

void Run(CommandLine arguments) {
  const std::string content = arguments.Text();
  const ClientSettings server = ReadClientSettings(arguments.Text());
  std::string device;
  std::string tourFolder;
  while (arguments.NextOption()) {
    if (arguments.Is("--device")) {
      device = arguments.Text();
    } else if (arguments.Is("--tour")) {
      tourFolder = arguments.Text();
    } else {
      arguments.RefuseOption();
    }
  }

  const bool isTour = !tourFolder.empty();
  Window window({.Title = device.empty() ? "Siege" : fmt::format("Siege ({})", device), .IsOffScreen = isTour});
  AppOptions options;
  options.Device = DeviceOptions::ForDesktop("siege", device, content);
  options.Device.Application.Version = GAME_VERSION;
  options.Device.Application.BuildNumber = BUILD_NUMBER;
  options.Screen = window.GetScreenOptions();
  options.Audio = isTour ? AudioTarget::None : AudioTarget::Device;
  options.Scenes = GetScenes();
  options.StartTime = std::chrono::time_point_cast<UtcTime::duration>(std::chrono::system_clock::now());
  options.Seed = std::random_device()();
  SetUpClient(options);
  UseServer(options, server);

  App app(std::move(options));
  if (isTour) {
    window.RunFrame(app);  // the first one takes no time
    GoOnTour(
        app, [&](double) { window.RunFrame(app); }, tourFolder);
  } else {
    window.Run(app);
  }
}

}  // namespace
}  // namespace game

int main(int argc, char** argv) { return game::RunProgram(argc, argv, game::HELP, game::Run); }
