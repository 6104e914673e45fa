#pragma once

#include "base/event.h"
#include "client/battle/runner/view_faction.h"
#include "simulation/match/game_command.h"

// The participants of a match on this device. They need no `App`, so tools can play matches on any thread.

namespace game {

class GameController;
class IReadOnlyEntitySet;

class IPlayerController : public IViewFaction {
 public:
  /// Called once, before the first frame, while the model may be read. An override calls this first.
  virtual void StartGame(int32_t factionIdentifier, const DeploymentArea& deployArea,
                         const IReadOnlyEntitySet& entityLookup, GameController& game);
  /// Called at the end of the match, while the `GameController` still exists.
  virtual void Dispose() {}

 protected:
  using IViewFaction::IViewFaction;
};

/// Takes the commands of a player on this device.
class ICommandRecorder {
 public:
  Event<const GameCommand&> CommandRecorded;

  virtual void RecordCommand(const GameCommand& command) = 0;
  /// The commands since the last call.
  virtual core::PlayerInputFrame FlushInputs() = 0;

 protected:
  ~ICommandRecorder() = default;
};

/// A player whose commands are made on this device: the user or a bot.
class LocalPlayerController : public IPlayerController, public ICommandRecorder {
 public:
  void RecordCommand(const GameCommand& command) final;
  core::PlayerInputFrame FlushInputs() final;

 protected:
  using IPlayerController::IPlayerController;

 private:
  core::PlayerInputFrame inputFrame_;
};

class HumanPlayerController final : public LocalPlayerController {
 public:
  explicit HumanPlayerController(core::ZozizPlayer player) : LocalPlayerController(std::move(player)) {}

  void StartGame(int32_t factionIdentifier, const DeploymentArea& deployArea, const IReadOnlyEntitySet& entityLookup,
                 GameController& game) override;
  void Dispose() override { game_ = nullptr; }

  /// Only between `StartGame` and the first frame, because a record holds one army for the whole match.
  void UpdateArmy(const core::PlayableArmy& newArmy);

 private:
  GameController* game_ = nullptr;
};

/// The opponent in a match over the relay.
class RemotePlayerController final : public IPlayerController {
 public:
  explicit RemotePlayerController(core::ZozizPlayer player) : IPlayerController(std::move(player)) {}
};

}  // namespace game
