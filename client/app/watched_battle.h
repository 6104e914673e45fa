#pragma once

#include <memory>
#include <string>
#include <vector>

#include "client/battle/bots/bot_player_controller.h"
#include "client/battle/runner/game_facade.h"
#include "engine/scene/scene_object.h"

namespace game {

struct WatchedBattleOptions {
  /// The `uID` of a battle in the campaigns, or of a map that one of them uses.
  std::string Battle;
  std::vector<std::string> Army = {"warden", "shieldmen", "raiders", "crossbowmen", "wolves", "trebuchet", "bombard"};
  /// For a map with two players. If it is empty, the game chooses a bot.
  std::vector<std::string> OpposingArmy = {};
  int32_t Level = 1;
  int32_t Seed = 1;
  /// Without them, no player deploys anything.
  bool HasBots = true;
  /// Whether one sees the ghosts of the units that the bots are about to deploy.
  bool ShowsPreviews = true;
};

/// A match in the battle's scene, without the flow or a server, in which a bot plays for the local player. It is for
/// pictures, tests and benchmarks, and runs from its construction on with the frames of the current `App`.
class WatchedBattle final : public Object {
 public:
  static constexpr const char* SCENE = "battle/scene/battle.yaml";

  WatchedBattle(std::shared_ptr<const BattleData> data, const WatchedBattleOptions& options);
  ~WatchedBattle() override;

  GameFacade& Game() const { return *game_; }
  SceneObject& Scene() const { return *scene_; }
  /// Adds a template, such as the HUD, which gets the match as a screen of the flow would.
  Ref<SceneObject> Show(const std::string& name);
  /// Puts one entity on the field, for the local player or against, and returns its id.
  std::string Spawn(const std::string& blueprint, bool isOwn, const Fixed3& position) const;

 private:
  void Give(const GameCommand& command);
  void Update();

  std::shared_ptr<DataChannel> channel_ = std::make_shared<DataChannel>();
  int32_t level_;
  Owned<GameFacade> game_;
  std::unique_ptr<BotPlayerController> autopilot_;
  Ref<SceneObject> scene_;
  std::vector<Ref<SceneObject>> shown_;
};

}  // namespace game
