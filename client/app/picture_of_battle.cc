// Takes pictures of a match between bots, for those who make its graphics.
#include <fmt/format.h>

#include <algorithm>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/command_line.h"
#include "base/files.h"
#include "base/scope_exit.h"
#include "base/text.h"
#include "client/app/client_setup.h"
#include "client/app/folder_content.h"
#include "client/app/picture_sheet.h"
#include "client/app/watched_battle.h"
#include "client/battle/runner/match_recorder.h"
#include "client/battle/scene/game_camera.h"
#include "client/battle/view/game_view.h"
#include "client/battle/view/game_view_extensions.h"
#include "engine/app/app.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/graphics.h"
#include "engine/graphics/rendering.h"
#include "engine/math/rotations.h"
#include "engine/scene/transform.h"
#include "engine/window/window.h"
#include "master_data/battle.h"
#include "master_data/game_data.h"
#include "simulation/entities/any_utils.h"
#include "simulation/match/game_input.h"

namespace game {

namespace {

constexpr const char* HELP = R"(Usage: picture_of_battle CONTENT BATTLE PICTURE.png [OPTIONS]
Lets bots play a battle of the built CONTENT off screen. BATTLE is the uID of a map, or of a battle in the campaigns.
Several pictures are put into one file, in rows.
  --at SECONDS,...            when to take pictures (20)
  --strip COUNT STEP          that many pictures at each of those times, STEP seconds apart
  --size WIDTH HEIGHT         of each picture (1280 720)
  --columns COUNT             of pictures (as many as fit into 1920 pixels)
  --army UNIT,...             the local player's
  --opponent UNIT,...         the other army, on a map for two players
  --level LEVEL               of all that the players have (1)
  --seed NUMBER
  --no-bots                   no player deploys anything
  --own BLUEPRINT X Z         puts an entity on the field at the start; may be repeated
  --enemy BLUEPRINT X Z       the same for the other side
  --turn DEGREES              turns the battle's camera, as a player can
  --zoom AMOUNT               from 0 to 1, as a player can
  --look X Z DISTANCE         a camera that looks at this point; the battle's is about 85 metres away
  --follow BLUEPRINT DISTANCE a camera that looks at the latest entity of this kind
  --with TEMPLATE             shows this too, such as the HUD
  --assets FOLDER             more YAML assets
  --record FILE.json          writes what the players did as a replay, for an IntroMatchPlayer.
                              Nobody sees the ghosts of cards then
)";

constexpr double BATTLE_FRAME = 1.0 / 32;

struct Placement {
  bool IsOwn;
  std::string Blueprint;
  float X, Z;
};

struct BattlePictureOptions {
  std::filesystem::path Content;
  WatchedBattleOptions Match;
  std::filesystem::path File;
  std::vector<std::string> Times = {"20"};
  int Count = 1;
  double Step = 0;
  PixelSize Size{1280, 720};
  int Columns = 0;
  std::vector<Placement> Placements = {};
  float Turn = 0;
  float Zoom = 0;
  Vector3 LookAt{0};
  std::string Followed = {};
  float Distance = 0;  // 0 for the battle's camera
  std::vector<std::string> Templates = {};
  std::vector<std::filesystem::path> MoreAssets = {};
  std::filesystem::path Recording = {};
};

std::vector<std::string> ReadList(CommandLine& arguments) {
  const std::string text = arguments.Text();
  const std::vector<std::string_view> items = Split(text, ',');
  return {items.begin(), items.end()};
}

bool ReadMatchOption(CommandLine& arguments, BattlePictureOptions* options) {
  if (arguments.Is("--army")) {
    options->Match.Army = ReadList(arguments);
  } else if (arguments.Is("--opponent")) {
    options->Match.OpposingArmy = ReadList(arguments);
  } else if (arguments.Is("--level")) {
    options->Match.Level = arguments.Number<int>();
  } else if (arguments.Is("--seed")) {
    options->Match.Seed = arguments.Number<int>();
  } else if (arguments.Is("--no-bots")) {
    options->Match.HasBots = false;
  } else if (arguments.Is("--own") || arguments.Is("--enemy")) {
    options->Placements.push_back(
        {arguments.Is("--own"), arguments.Text(), arguments.Number<float>(), arguments.Number<float>()});
  } else {
    return false;
  }
  return true;
}

bool ReadCameraOption(CommandLine& arguments, BattlePictureOptions* options) {
  if (arguments.Is("--turn")) {
    options->Turn = arguments.Number<float>();
  } else if (arguments.Is("--zoom")) {
    options->Zoom = arguments.Number<float>();
  } else if (arguments.Is("--look")) {
    options->LookAt = Vector3{arguments.Number<float>(), 0, arguments.Number<float>()};
    options->Distance = arguments.Number<float>();
  } else if (arguments.Is("--follow")) {
    options->Followed = arguments.Text();
    options->Distance = arguments.Number<float>();
  } else {
    return false;
  }
  return true;
}

BattlePictureOptions ReadBattleOptions(CommandLine arguments) {
  BattlePictureOptions options = {arguments.Text(), {arguments.Text()}, arguments.Text()};
  while (arguments.NextOption()) {
    if (arguments.Is("--at")) {
      options.Times = ReadList(arguments);
    } else if (arguments.Is("--strip")) {
      options.Count = arguments.Number<int>();
      options.Step = arguments.Number<double>();
    } else if (arguments.Is("--size")) {
      options.Size = {arguments.Number<int>(), arguments.Number<int>()};
    } else if (arguments.Is("--columns")) {
      options.Columns = arguments.Number<int>();
    } else if (arguments.Is("--with")) {
      options.Templates.push_back(arguments.Text());
    } else if (arguments.Is("--assets")) {
      options.MoreAssets.push_back(arguments.Text());
    } else if (arguments.Is("--record")) {
      options.Recording = arguments.Text();
      options.Match.ShowsPreviews = false;
    } else if (!ReadMatchOption(arguments, &options) && !ReadCameraOption(arguments, &options)) {
      arguments.RefuseOption();
    }
  }
  return options;
}

void AimCamera(const WatchedBattle& battle, const BattlePictureOptions& wanted) {
  const Ref<GameCamera> rig = battle.Scene().GetComponentInChildren<GameCamera>();
  rig->LockRotation(
      wanted.Turn - glm::degrees(static_cast<float>(battle.Game().HumanPlayer().DeployArea().OffsetAngle)), 0);
  rig->LockZoom(wanted.Zoom);
  if (wanted.Distance <= 0) return;

  Vector3 point = wanted.LookAt;
  for (const int32_t faction : {-1, 1, 0}) {
    const GameViewItem* item = GetLatestInstanceOfBlueprint(battle.Game().View(), wanted.Followed, faction);
    if (item && !wanted.Followed.empty()) point = GetEntityPosition(*item);
  }
  Camera& camera = *rig->Camera();
  camera.SetClipDistances(wanted.Distance / 8, camera.FarClip());
  camera.GetTransform().SetPosition(point + WORLD_UP - camera.GetTransform().Forward() * wanted.Distance);
}

void WriteReplay(const GameFacade& game, const std::filesystem::path& file) {
  dtos::validation::ValidateGame replay;
  replay.set_player(game.HumanPlayer().PlayerData().playerid());
  *replay.mutable_match() = game.Recorder().StopRecording("");
  // So that it ends where this match was left.
  auto& frames = *replay.mutable_match()->mutable_input()->mutable_inputframes();
  AddCommand(frames[game.Controller().CurrentFrame() + 1].add_players(), core::ForfeitCommand());
  WriteFile(file, ProtoUtils::ToJson(replay));
}

std::vector<Picture> Watch(App& app, const BattlePictureOptions& wanted) {
  app.Global<GameControllerOptions>().HasThread = false;
  const auto battle =
      MakeOwned<WatchedBattle>(std::make_shared<BattleData>(ReadGameData(wanted.Content)), wanted.Match);
  for (const std::string& name : wanted.Templates) battle->Show(name);
  for (const Placement& entity : wanted.Placements) {
    battle->Spawn(entity.Blueprint, entity.IsOwn, {Fixed(entity.X), 0, Fixed(entity.Z)});
  }

  std::vector<Picture> pictures;
  double now = 0;
  for (const std::string& start : wanted.Times) {
    for (int i = 0; i < wanted.Count; ++i) {
      for (const double due = std::stod(start) + i * wanted.Step; now < due - 1e-6;) {
        const double seconds = std::min(due - now, BATTLE_FRAME);
        app.Frame(seconds);
        now += seconds;
        AimCamera(*battle, wanted);
      }
      pictures.push_back(Rendering::Current().TakePicture());
      const Graphics::Statistics& drawn = Graphics::Current().Counted();
      fmt::print("{:.2f} s: {} draw calls, {} triangles\n", now, drawn.DrawCalls, drawn.Triangles);
    }
  }
  if (!wanted.Recording.empty()) WriteReplay(battle->Game(), wanted.Recording);
  return pictures;
}

void TakeBattlePictures(const BattlePictureOptions& wanted) {
  const std::filesystem::path device = wanted.File.string() + ".device";
  const ScopeExit tidyUp([&] { std::filesystem::remove_all(device); });

  const Window window({"Picture", wanted.Size, true});
  AppOptions options;
  options.Device = DeviceOptions::InFolder(device, wanted.Content);
  options.Screen = window.GetScreenOptions();
  options.MoreAssets = wanted.MoreAssets;
  ServeContentFromFolder(options, wanted.Content);
  SetUpClient(options);

  App app(std::move(options));
  const App::Scope scope(app);
  app.GetScreen().SetSamples(4);
  Rendering::Current().SetSkipsFrames(true);
  LoadContentFromFolder(app, wanted.Content);
  const std::vector<Picture> pictures = Watch(app, wanted);
  const int fitting = wanted.Columns > 0 ? wanted.Columns : 1920 / wanted.Size.x;
  WriteFile(wanted.File, EncodePng(JoinPictures(pictures, std::clamp(fitting, 1, static_cast<int>(pictures.size())))));
}

}  // namespace

}  // namespace game

int main(int argc, char** argv) {
  return game::RunProgram(argc, argv, game::HELP, [](game::CommandLine arguments) {
    game::TakeBattlePictures(game::ReadBattleOptions(arguments));
  });
}
