#pragma once

#include <memory>
#include <vector>

#include "client/battle/runner/input_cache.h"
#include "engine/core/stepwatch.h"

namespace game {

class GameController;
class ICommandRecorder;

/// How the match is keeping pace, for overlays and notices. Times are in seconds.
struct SimulationData {
  int32_t CurrentFrame = 0;
  int32_t BufferSize = 0;  // how many more frames are ready
  float ModelTime = 0;
  float ViewTime = 0;            // the pacing clock
  bool ConnectionIssue = false;  // the last update had no input for a frame that was due
  bool IsInputUnderWay = false;  // the relay hasn't sent back all of the player's commands
};

/// Decides in each displayed frame whether the next simulation frame is due, and hands it over with its input. After
/// the end of the match it goes on with empty frames.
class BaseSimulationRateManager {
 public:
  BaseSimulationRateManager(const BaseSimulationRateManager&) = delete;
  BaseSimulationRateManager& operator=(const BaseSimulationRateManager&) = delete;
  virtual ~BaseSimulationRateManager() = default;

  const game::SimulationData& SimulationData() const { return simulationData_; }
  /// How much of a frame's duration has passed since the last was handed over, from 0 to 1.
  float FrameProgress() const;

  virtual bool Pause() const = 0;
  virtual void SetPause(bool pause) = 0;
  void Update();
  virtual void Dispose() { inputCache_->Dispose(); }

 protected:
  /// Commands are stored for the frame `inputFrameDelay` after the current one, and that is at least the next.
  BaseSimulationRateManager(std::vector<ICommandRecorder*> inputRecorders, GameController& game,
                            std::unique_ptr<BaseInputCache> inputCache, int32_t inputFrameDelay);

  virtual void Pace() = 0;

  bool IsFrameDue() const;
  int32_t Buffer() const;
  /// For a frame that is due. Returns false if the match is over, and then hands over an empty frame itself.
  bool CollectInputs();
  /// Returns false if the next frame's input isn't there.
  bool TryStartFrame();
  void NoteTimes();

  GameController& game_;
  std::unique_ptr<BaseInputCache> inputCache_;
  int32_t inputFrameDelay_;
  Stepwatch stepwatch_;
  game::SimulationData simulationData_;

 private:
  std::vector<ICommandRecorder*> inputRecorders_;
  double lastFrameTime_ = 0;
  int32_t lastStoredFrame_ = INT32_MIN;
};

/// Paces a match by the device's clock, with at most one frame in each displayed frame. It starts paused.
class LocalSimulationRateManager final : public BaseSimulationRateManager {
 public:
  LocalSimulationRateManager(std::vector<ICommandRecorder*> inputRecorders, GameController& game,
                             int32_t inputFrameDelay);

  bool Pause() const override { return !stepwatch_.IsRunning(); }
  void SetPause(bool pause) override { pause ? stepwatch_.Stop() : stepwatch_.Start(); }

 private:
  void Pace() override;
};

}  // namespace game
