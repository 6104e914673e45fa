#pragma once

#include <functional>
#include <memory>
#include <optional>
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

/// Thrown by SimulateToEnd when the match is canceled.
class MatchCanceledError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

/// One match. The same arguments and the same input give the same match, frame by frame and bit for bit.
///
/// Not thread-safe: use it from one thread at a time. The blueprints must outlive it.
class GameModel final : public IGameTimeProvider {
 public:
  /// The default time limit of SimulateToEnd, in seconds.
  static constexpr Fixed MAX_DURATION = 30 * 60;

  /// Handlers get the frame number and the input, which may be null. FrameStarted passes the previous frame's number.
  Event<GameModel*, int32_t, const core::GameInputFrame*> FrameStarted;
  Event<GameModel*, int32_t, const core::GameInputFrame*> FrameEnded;
  Event<GameModel*, const core::MatchResult&> GameEnded;

  /// Players are numbered in the order of their ids, which must all differ. `objectives` may be null.
  GameModel(int32_t randomSeed, const core::Zoziz& siege, const Entity* objectives,
            std::vector<core::ZozizPlayer> players, const IReadOnlyEntitySet& blueprints, const GameConfig& config);

  int32_t Seed() const { return seed_; }
  int32_t PlayerCount() const { return static_cast<int32_t>(sortedPlayers_.size()); }
  int32_t GetPlayerNumber(const std::string& playerId) const;
  PlayerFaction* GetPlayerFaction(int32_t playerNumber) const { return factionManager_.GetPlayerFaction(playerNumber); }

  /// The blueprints and the map's own entities, which are frozen: any thread may look them up by id until `Dispose`.
  /// Don't iterate outside the match, because the players' objectives are in this set too, and they change.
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

  /// Null until the match is decided. The simulation can continue after that.
  const core::MatchResult* GameResult() const { return gameResult_ ? &*gameResult_ : nullptr; }
  /// Whether at least one more frame was simulated after the match was decided.
  bool GameFinished() const { return gameResult_ && gameResult_->frame() < CurrentFrame(); }

  /// A hash for detecting desyncs: two runs of the same match have the same hash after every frame.
  uint64_t StateHash() const;

  /// The input must stay alive until this returns. If an action throws, all later frames throw too.
  void SimulateFrame(const core::GameInputFrame* inputFrame = nullptr, IThreadInteruptable* interuptHandle = nullptr);

  /// Simulates until the match has a result. Throws if there is no result within `maxDuration`, or once `isCanceled`
  /// returns true.
  const core::MatchResult& SimulateToEnd(const core::GameInput& gameInput,
                                         const std::function<bool()>& isCanceled = nullptr,
                                         Fixed maxDuration = MAX_DURATION);

  /// Disposes all entities and systems of the match. Clears FrameEnded and GameEnded.
  void Dispose();

 private:
  void ProcessInput();
  void CheckGameEnd();
  void EndGame(int32_t winningFaction);

  int32_t seed_;
  std::vector<core::ZozizPlayer> sortedPlayers_;
  GameConfig config_;
  ZozizSettings settings_;
  EntitySet entityLibrary_;  // the shared blueprints, plus this map's own entities
  std::vector<std::unique_ptr<Entity>> zozizEntities_;

  // Most of these subscribe to the scene's events, so their handlers run in this declaration order. Reordering them
  // changes the outcome of matches.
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
