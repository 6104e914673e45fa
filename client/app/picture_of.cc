// Takes a picture of a template, for those who make them.

#include <exception>
#include <stdexcept>
#include <string>
#include <vector>

#include "base/command_line.h"
#include "base/files.h"
#include "client/app/client_setup.h"
#include "client/app/picture_sheet.h"
#include "engine/app/app.h"
#include "engine/graphics/rendering.h"
#include "engine/scene/instantiate.h"
#include "engine/window/window.h"

namespace game {
namespace {

constexpr const char* HELP = R"(Usage: picture_of CONTENT TEMPLATE PICTURE.png [OPTIONS]

Shows a template of the built CONTENT off screen, without a server. It needs a camera or a canvas of its own.

  --size WIDTH HEIGHT  1280 by 720 unless given
  --after SECONDS      how long it runs before the picture (0.5)
  --strip COUNT STEP   that many pictures below each other, STEP seconds apart
  --language CODE      such as de
  --assets FOLDER      more YAML assets, such as a scene that is only made to be looked at
)";

struct PictureOptions {
  std::filesystem::path Content;
  std::string Template;
  std::filesystem::path File;
  PixelSize Size{1280, 720};
  double Delay = 0.5;
  int Count = 1;
  double Step = 0;
  std::string Language = "en";
  std::vector<std::filesystem::path> MoreAssets = {};
};

PictureOptions ReadOptions(CommandLine arguments) {
  PictureOptions options = {arguments.Text(), arguments.Text(), arguments.Text()};
  while (arguments.NextOption()) {
    if (arguments.Is("--size")) {
      options.Size = {arguments.Number<int>(), arguments.Number<int>()};
    } else if (arguments.Is("--after")) {
      options.Delay = arguments.Number<double>();
    } else if (arguments.Is("--strip")) {
      options.Count = arguments.Number<int>();
      options.Step = arguments.Number<double>();
    } else if (arguments.Is("--language")) {
      options.Language = arguments.Text();
    } else if (arguments.Is("--assets")) {
      options.MoreAssets.push_back(arguments.Text());
    } else {
      arguments.RefuseOption();
    }
  }
  return options;
}

void RunFor(App& app, double seconds) {
  constexpr double FRAME = 1.0 / 60;
  for (; seconds > 0; seconds -= FRAME) app.Frame(std::min(seconds, FRAME));
}

void TakePicture(const PictureOptions& wanted) {
  const Window window({"Picture", wanted.Size, true});
  AppOptions options;
  options.Device = DeviceOptions::InFolder(wanted.Content.parent_path() / "picture_device", wanted.Content);
  options.Screen = window.GetScreenOptions();
  options.MoreAssets = wanted.MoreAssets;
  SetUpClient(options);
  App app(std::move(options));
  const App::Scope scope(app);
  app.GetScreen().SetSamples(4);
  app.GetTranslations().ImportCsv(ReadFile(wanted.Content / "localization.csv"), "localization.csv");
  app.GetTranslations().SetCurrentLanguage(wanted.Language);
  Rendering::Current().SetSkipsFrames(true);

  const Ref<SceneObject> shown = app.GetAssets().Load<SceneObject>(wanted.Template);
  if (!shown) throw std::invalid_argument("There is no template " + wanted.Template);
  Instantiate(*shown);
  std::vector<Picture> pictures;
  for (int i = 0; i < wanted.Count; ++i) {
    RunFor(app, i == 0 ? wanted.Delay : wanted.Step);
    pictures.push_back(Rendering::Current().TakePicture());
  }
  WriteFile(wanted.File, EncodePng(JoinPictures(pictures, 1)));
}

}  // namespace
}  // namespace game

int main(int argc, char** argv) {
  return game::RunProgram(argc, argv, game::HELP,
                          [](game::CommandLine arguments) { game::TakePicture(game::ReadOptions(arguments)); });
}
