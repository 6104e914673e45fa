#pragma once

#include <condition_variable>
#include <exception>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <thread>
#include <utility>
#include <vector>

#include "base/event.h"
#include "base/log.h"
#include "schemas/match_result.pb.h"
#include "simulation/match/game_item.h"
#include "simulation/match/recordable.h"
#include "simulation/match/thread_interupter.h"

namespace game {

class EntitySampler;
class GameModel;

struct GameControllerOptions {
  /// Without a thread, a frame is simulated by the next call that would take it over. The results are the same.
  bool HasThread = true;
  /// A match that nobody watches is faster without snapshots.
  bool TakesSnapshots = true;
};

/// Owns the simulation of a match, and runs it on the model thread, one frame at a time. All functions are for the
/// thread that made it, which is called the main thread here. It needs no `App`.
///
/// A frame is handed over by `StartSimulateFrame`, simulated, and then observed: the main thread takes over its
/// results. Once a frame has thrown, every attempt to observe it throws the same error.
class GameController final : public IGameTimeProvider {
 public:
  /// The frame's number and its input, which may be null.
  Event<int32_t, const core::GameInputFrame*> FrameSimulationStarted;
  /// Raised when a frame is observed. The model is idle, so handlers may read it.
  Event<GameModel&, const ObjectStateBuffer&> FrameSimulationFinished;

  /// Takes a match before its first frame, as `BattleData::Build` returns it.
  explicit GameController(std::unique_ptr<GameModel> model, GameControllerOptions options = {});
  ~GameController();

  /// Observes the previous frame, waiting for it if necessary, and hands over the next. `input` may be null.
  void StartSimulateFrame(const core::GameInputFrame* input);
  /// Observes the frame if it is finished. Never waits for the model thread.
  void Update();
  /// Waits for the frame that was handed over, if there is one, and observes it.
  void FinishFrame();
  /// Runs the action while the model thread is parked, possibly in the middle of a frame. So the action must only read.
  /// Calls may be nested.
  void ExecuteOnModel(const std::function<void(GameModel&)>& action);
  /// Stops the thread and disposes the model. Snapshots stay readable for as long as this object exists.
  void Dispose();

  bool Running() const { return !isDisposed_; }
  int32_t Seed() const { return seed_; }
  int32_t PlayerCount() const { return playerCount_; }

  // As of the last observed frame.
  bool GameFinished() const { return gameFinished_; }
  /// Null until the match is decided.
  const core::MatchResult* GameResult() const { return gameResult_ ? &*gameResult_ : nullptr; }
  const ObjectStateBuffer& LastStateDelta() const { return observed_.State; }
  /// In seconds of the machine's time.
  float LastSimulationDuration() const { return observed_.Duration; }
  int LastSimulationInterupts() const { return observed_.Interupts; }

  // As of the last frame that was handed over, even if it isn't finished. The number is -1 before the first.
  int32_t CurrentFrame() const override { return currentFrame_; }
  Fixed FrameDuration() const override { return frameDuration_; }
  Fixed FrameStartTime() const override { return currentFrame_ * frameDuration_; }
  Fixed FrameEndTime() const override { return FrameStartTime() + frameDuration_; }
  Fixed CurrentTime() const override { return FrameEndTime(); }
  Fixed CurrentRelativeTime() const override { return Fixed::One; }

 private:
  /// The main thread moves it from Idle to Requested and from Done to Idle; the model thread does the rest. The model
  /// and `simulated_` belong to the model thread while it is Requested or Running, and else to the main thread.
  enum class Phase { Idle, Requested, Running, Done };

  struct Frame {
    ObjectStateBuffer State;
    float Duration = 0;
    int Interupts = 0;
    std::exception_ptr Error;
    std::string InvalidCommand;  // says what the first was, and whose
    std::vector<std::pair<LogType, std::string>> LogLines;
  };

  Phase GetPhase();
  void SetPhase(Phase phase);
  void RequireUsable() const;
  void ExecuteModelThread();
  void Simulate();
  void CollectState();
  void OnInvalidCommand(int32_t playerNumber, const google::protobuf::Any& packed);
  void ObserveResults();
  void ReportInvalidCommand();
  void WriteLogLines();

  std::unique_ptr<GameModel> model_;
  std::unique_ptr<EntitySampler> entitySampler_;  // null without snapshots
  ThreadInterupter simulationInterupter_;
  Frame simulated_;

  std::mutex mutex_;  // guards the next two members
  Phase phase_ = Phase::Idle;
  bool isStopping_ = false;
  std::condition_variable phaseChanged_;

  // Main thread only.
  int32_t seed_;
  int32_t playerCount_;
  Fixed frameDuration_;
  int32_t currentFrame_ = -1;
  Frame observed_;
  bool gameFinished_ = false;
  std::optional<core::MatchResult> gameResult_;
  bool hasReportedInvalidCommand_ = false;
  bool isExecuting_ = false;  // inside ExecuteOnModel
  bool isDisposed_ = false;
  std::thread modelThread_;
};

}  // namespace game
