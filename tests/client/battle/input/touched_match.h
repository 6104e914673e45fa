#pragma once

#include <memory>
#include <string>
#include <variant>
#include <vector>

#include "client/battle/input/world_input_module.h"
#include "client/battle/previews/aim_group_interpolator.h"
#include "client/battle/previews/zoziz_engine_interpolator.h"
#include "client/battle/scene/game_camera.h"
#include "client/battle/view/state_interpolators.h"
#include "client/flow/data_channel.h"
#include "client/toolkit/fixed_conversions.h"
#include "engine/autoplay/scripted_player.h"
#include "engine/graphics/camera.h"
#include "engine/input/input.h"
#include "tests/client/battle/test_match.h"
#include "tests/client/client_app.h"

namespace game {

/// A running match with the battle's camera, and a screen that has nothing but the world's input. The test plays the
/// part of the cards.
class TouchedMatch : public ClientApp {
 public:
  static constexpr double FRAME = 1.0 / 32;

  explicit TouchedMatch(const TestMatchOptions& options = {}, AssetFiles assets = {})
      : ClientApp(assets), Match(*this, options), Player(**this) {
    Player.SetFrameTime(FRAME);
    Channel->Set(GAME, &Match.Game());
    Rig = Show("battle/scene/battle.yaml")->GetComponentInChildren<GameCamera>();
    Screen = Spawn("kit/screen.yaml");
    World = Show("battle/aiming/world_input.yaml", Screen.Get())->GetComponent<WorldInputModule>();
    Match.View().CommandReceived.Subscribe(this, [this](const GameCommand& command) { Commands.push_back(command); });
    Play(0.5);
  }

  const std::shared_ptr<DataChannel> Channel = std::make_shared<DataChannel>();
  TestMatch Match;
  ScriptedPlayer Player;
  Ref<GameCamera> Rig;
  Ref<SceneObject> Screen;
  Ref<WorldInputModule> World;
  /// All that the local player has recorded.
  std::vector<GameCommand> Commands;

  void Play(double seconds) { Match.Play(seconds, 32); }

  /// Spawns a template, and gives it the match as the flow would.
  Ref<SceneObject> Show(const std::string& name, SceneObject* parent = nullptr) {
    const Ref<SceneObject> shown = Spawn(name, parent);
    for (const auto& part : shown->GetComponentsInChildren<IDataInteractor>(Inactive::Include)) {
      part->RegisterDataChannel(Channel);
    }
    return shown;
  }

  Vector2 OnScreenAt(Vector3 world) const { return Rig->Camera()->WorldToScreenPoint(world, true); }

  /// Adds a siege engine that faces the middle of the field, and waits until its group is shown.
  AimGroupInterpolator& AddEngine(const std::string& blueprint, const Fixed3& position, int32_t faction = 0) {
    const std::string id = Match.Spawn(blueprint, faction, position);
    Match.Change([&](GameModel& model) { LookAt(model.ActiveEntities()->Get(id), Fixed3::Zero); });
    Play(0.5);
    return GroupOf(Match.Item(id));
  }

  AimGroupInterpolator& GroupOf(GameViewItem& engine) const {
    return Match.Item(engine.GetInterpolator<ZozizEngineInterpolator>().AimGroupID())
        .GetInterpolator<AimGroupInterpolator>();
  }

  void Preview(const std::string& card, const Fixed3& position) const {
    Match.Give(CommandAt<core::PreviewDeployCommand>(card, position));
  }
  void Cancel(const std::string& card) const { Match.Give(CommandAt<core::CancelPreviewCommand>(card, {})); }
  void Deploy(const std::string& card, const Fixed3& position) const {
    Match.Item(card).GetInterpolator<PreviewInfoInterpolator>().SignalDeployStarted();
    Match.Give(CommandAt<core::DeployCommand>(card, position));
  }

  /// The aim commands since the last call: S for a start, A for one or more aims in a row, and E for an end.
  std::string TakeAimCommands() {
    std::string letters;
    for (const GameCommand& command : std::exchange(Commands, {})) {
      if (std::holds_alternative<core::StartAimCommand>(command)) letters += 'S';
      if (std::holds_alternative<core::StopAimCommand>(command)) letters += 'E';
      const auto* aim = std::get_if<core::AimCommand>(&command);
      if (aim && !letters.ends_with('A')) letters += 'A';
      if (aim) LastAim = ToVector3(ToFixed(aim->starget()));
    }
    return letters;
  }
  /// The point of the last aim that was taken.
  Vector3 LastAim{0};
};

}  // namespace game
