#pragma once

#include <memory>
#include <optional>
#include <stop_token>
#include <string>
#include <vector>

#include "schemas/match_result.pb.h"
#include "schemas/sieges.pb.h"
#include "simulation/configuration/game_config.h"
#include "simulation/match/faction_manager.h"
#include "simulation/match/player_input_processor.h"
#include "simulation/match/randomization_manager.h"
#include "simulation/match/scene.h"
#include "simulation/match/timeline.h"
#include "simulation/navigation/flock_system.h"
#include "simulation/navigation/navigation_system.h"
#include "simulation/physics/physics_system.h"
#include "simulation/sieges/zoziz_settings.h"

namespace game {

/// Somebody gave up waiting for the end of a match.
class MatchCanceledError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

/// One match. The same arguments and the same input give the same match, frame by frame and bit by bit.
///
/// It runs on one thread at a time. Blueprints, and what else the library refers to, have to outlive it.
class GameModel final : public IGameTimeProvider {
 public:
  /// How long a match may take that runs without players watching it.
  static constexpr Fixed MAX_DURATION = 30 * 60;

  /// Gets the number of the frame and its input, or none. At its start that is still the number of the last one.
  Event<GameModel*, int32_t, const core::GameInputFrame*> FrameStarted;
  Event<GameModel*, int32_t, const core::GameInputFrame*> FrameEnded;
  Event<GameModel*, const core::MatchResult&> GameEnded;

  /// The players get their numbers by the order of their ids, which must all differ. Objectives may be none.
  GameModel(int32_t randomSeed, const core::Zoziz& siege, const Entity* objectives,
            std::vector<core::ZozizPlayer> players, const IReadOnlyEntitySet& blueprints, const GameConfig& config);

  int32_t Seed() const { return seed_; }
  int32_t PlayerCount() const { return static_cast<int32_t>(sortedPlayers_.size()); }
  int32_t GetPlayerNumber(const std::string& playerId) const;
  PlayerFaction* GetPlayerFaction(int32_t playerNumber) const { return factionManager_.GetPlayerFaction(playerNumber); }

  /// The blueprints and the map's own entities. All are frozen, so any thread may read them until `Dispose`.
  const IReadOnlyEntitySet& EntityLibrary() const { return entityLibrary_; }
  IReadOnlyEntitySet* ActiveEntities() { return &scene_; }
  game::Scene* Scene() { return &scene_; }
  game::FactionManager* FactionManager() { return &factionManager_; }
  game::PhysicsSystem* PhysicsSystem() { return &physicsSystem_; }
  NavigationSystem* Navigation() { return &navigationSystem_; }
  PlayerInputProcessor* InputProcessor() { return &inputProcessor_; }

  int32_t CurrentFrame() const override { return timeline_.CurrentFrame(); }
  Fixed FrameDuration() const override { return timeline_.FrameDuration(); }
  Fixed FrameStartTime() const override { return timeline_.FrameStartTime(); }
  Fixed FrameEndTime() const override { return timeline_.FrameEndTime(); }
  Fixed CurrentTime() const override { return timeline_.CurrentTime(); }
  Fixed CurrentRelativeTime() const override { return timeline_.CurrentRelativeTime(); }

  /// None until the match is decided. It can go on after that.
  const core::MatchResult* GameResult() const { return gameResult_ ? &*gameResult_ : nullptr; }
  /// Whether a whole frame was simulated since then.
  bool GameFinished() const { return gameResult_ && gameResult_->frame() < CurrentFrame(); }

  /// Differs as soon as anything goes another way, so two runs of one match have the same after every frame.
  uint64_t StateHash() const;

  /// The input has to live until this returns. Whatever fails while actions run ends the match: all later frames fail.
  void SimulateFrame(const core::GameInputFrame* inputFrame = nullptr, IThreadInteruptable* interuptHandle = nullptr);

  /// Plays the match to its result. It is an error if there is none within that time.
  const core::MatchResult& SimulateToEnd(const core::GameInput& gameInput, const std::stop_token& token = {},
                                         Fixed maxDuration = MAX_DURATION);

  /// Ends the part of everything in the match, for those who follow it.
  void Dispose();

 private:
  void ProcessInput();
  void CheckGameEnd();
  void EndGame(int32_t winningFaction);

  int32_t seed_;
  std::vector<core::ZozizPlayer> sortedPlayers_;
  GameConfig config_;
  ZozizSettings settings_;
  EntitySet entityLibrary_;  // the blueprints, and what only this match has
  std::vector<std::unique_ptr<Entity>> zozizEntities_;

  // Most of these follow the scene, and hear of everything in the order in which they stand here. That order is part of
  // how a match goes.
  game::Scene scene_;
  Graveyard graveyard_;
  RandomizationManager random_;
  NavigationSystem navigationSystem_;
  FlockSystem flockSystem_;
  game::PhysicsSystem physicsSystem_;
  Timeline timeline_;
  game::FactionManager factionManager_;
  PlayerInputProcessor inputProcessor_;

  const core::GameInputFrame* nextInput_ = nullptr;
  std::optional<core::MatchResult> gameResult_;
};

}  // namespace game
