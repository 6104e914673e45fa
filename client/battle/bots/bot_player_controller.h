#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "client/battle/bots/bot_behaviours.h"
#include "client/battle/runner/player_controllers.h"

namespace game {

struct ObjectStateBuffer;

/// Plays one side of a match, with the same commands that a person gives. It reads only the model and its own random
/// numbers, so the same seed and the same frames give the same commands.
class BotPlayerController final : public LocalPlayerController {
 public:
  /// `difficulty` goes from 0, the easiest, to 1.
  BotPlayerController(core::ZozizPlayer playerData, Fixed difficulty, bool usePowers, bool showsPreviews = true);
  BotPlayerController(const BotPlayerController&) = delete;
  BotPlayerController& operator=(const BotPlayerController&) = delete;

  void StartGame(int32_t factionIdentifier, const DeploymentArea& deployArea, const IReadOnlyEntitySet& entityLookup,
                 GameController& game) override;
  void Dispose() override;

 private:
  Fixed ActionInterval() const;
  void OnSimulationFinished(GameModel& model, const ObjectStateBuffer& state);
  std::unique_ptr<IBotAction> GetAction(const GameModel& model);

  Fixed difficulty_;
  bool usePowers_;
  bool showsPreviews_;
  GameController* game_ = nullptr;
  std::optional<BotContext> context_;
  std::vector<std::unique_ptr<IBotBehaviour>> behaviours_;  // the most urgent first
  std::unique_ptr<IBotAction> currentAction_;
  Fixed timeForNextAction_;  // while an action runs, the time at which it started
};

}  // namespace game
