#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "client/battle/runner/game_controller.h"
#include "client/battle/runner/player_controllers.h"
#include "client/battle/runner/simulation_rate_manager.h"
#include "client/flow/data_channel.h"
#include "engine/core/object.h"

namespace game {

class BattleData;
class Entity;
class GameConfig;
class GameView;
class MatchRecorder;
class NetworkConnection;

namespace core {
class Zoziz;
class ZozizData;
}  // namespace core

using PlayerControllerList = std::vector<std::shared_ptr<IPlayerController>>;

/// One running match: its simulation, players, pacing, view and record. The screens of a battle find it under `GAME`.
///
/// Its controller gets the `GameControllerOptions` in `App::Global`, so a test can run it without a thread.
class GameFacade final : public Object {
 public:
  /// How many of the relay's frames are kept in hand, against jitter.
  static constexpr int32_t SIMULATION_BUFFER = 3;

  /// One of the players must be human; bots fill the empty seats. `customTags` choose the siege's variation. With a
  /// connection the relay paces the match, and otherwise it starts paused.
  GameFacade(int32_t matchID, const std::string& zozizDataID, PlayerControllerList players,
             std::shared_ptr<const BattleData> data, const std::vector<std::string>& customTags = {},
             NetworkConnection* connection = nullptr);
  ~GameFacade() override;

  /// Also the seed.
  int32_t MatchID() const { return controller_->Seed(); }
  const core::ZozizData& ZozizData() const { return *zozizData_; }
  /// Empty for the default map.
  const std::string& ZozizVariation() const { return zozizVariation_; }
  const core::Zoziz& Zoziz() const { return *zoziz_; }
  const Entity& ObjectiveSet() const;
  const GameConfig& Configuration() const { return *configuration_; }
  /// The blueprints.
  const IReadOnlyEntitySet& Entities() const;
  /// One of them, for displays, which may outlive the match. Null if the id is unknown.
  std::shared_ptr<const Entity> GetBlueprint(const std::string& id) const;

  GameController& Controller() const { return *controller_; }
  BaseSimulationRateManager& RateManager() const { return *rateManager_; }
  GameView& View() const { return *view_; }
  /// It records from the first frame, which the relay may start before any screen is ready.
  MatchRecorder& Recorder() const { return *recorder_; }

  HumanPlayerController& HumanPlayer() const { return *humanPlayer_; }
  /// Those that were given, and then the bots.
  const PlayerControllerList& PlayerControllers() const { return players_; }
  /// Null for a faction that is no player's.
  IPlayerController* GetPlayerController(int32_t factionID) const;

  /// Whether this device paces it, and not the relay.
  bool IsLocal() const { return isLocal_; }
  /// For developers: changes the simulation between two frames. The server couldn't repeat such a match, so it isn't
  /// submitted. Throws if the match isn't local, because its opponent would see another one.
  void ChangeSimulation(const std::function<void(GameModel&)>& change);
  bool WasChanged() const { return wasChanged_; }

  /// A match over the relay is never paused.
  bool Paused() const { return rateManager_->Pause(); }
  void SetPaused(bool paused);
  /// The time to give a command that is made now, from 0 to 1.
  Fixed CurrentFrameProgress() const { return Fixed(rateManager_->FrameProgress()); }
  const SimulationData& GameSimulationData() const { return rateManager_->SimulationData(); }

  /// Once in every displayed frame. Throws if the simulation has failed.
  void Update();
  /// Ends the thread, and removes all that is shown. Its owner calls this, and then lets go of it.
  void Dispose();

 private:
  void AddBots(int32_t matchID);
  void BuildController(int32_t matchID);
  void StartPlayersAndView(GameModel& model);
  void StartPacing(NetworkConnection* connection);
  void OnFrameSimulated(GameModel& model, const ObjectStateBuffer& state);

  std::shared_ptr<const BattleData> data_;  // first, because the model and its snapshots point into it
  const core::ZozizData* zozizData_;
  std::string zozizVariation_;
  const core::Zoziz* zoziz_ = nullptr;
  std::unique_ptr<const GameConfig> configuration_;
  PlayerControllerList players_;
  HumanPlayerController* humanPlayer_ = nullptr;
  std::unique_ptr<GameController> controller_;
  std::unique_ptr<MatchRecorder> recorder_;
  std::unique_ptr<BaseSimulationRateManager> rateManager_;
  Owned<GameView> view_;
  bool isLocal_;
  bool wasChanged_ = false;
  bool isDisposed_ = false;
};

inline constexpr DataKey<Ref<GameFacade>> GAME{"Game"};

}  // namespace game
