#include "client/battle/runner/simulation_rate_manager.h"

#include <algorithm>

#include "client/battle/runner/game_controller.h"
#include "client/battle/runner/player_controllers.h"
#include "engine/math/scalars.h"

namespace game {
namespace {

/// It makes up for a hitch, but not for an hour in which the device slept: the siege would race past the player.
constexpr double LONGEST_BACKLOG = 1;

}  // namespace

BaseSimulationRateManager::BaseSimulationRateManager(std::vector<ICommandRecorder*> inputRecorders,
                                                     GameController& game, std::unique_ptr<BaseInputCache> inputCache,
                                                     int32_t inputFrameDelay)
    : game_(game),
      inputCache_(std::move(inputCache)),
      inputFrameDelay_(std::max(inputFrameDelay, 1)),
      inputRecorders_(std::move(inputRecorders)) {}

float BaseSimulationRateManager::FrameProgress() const {
  return Clamp01(static_cast<float>(stepwatch_.Elapsed() - lastFrameTime_) / static_cast<float>(game_.FrameDuration()));
}

void BaseSimulationRateManager::Update() {
  Pace();
  simulationData_.BufferSize = Buffer();
  simulationData_.CurrentFrame = game_.CurrentFrame();
  simulationData_.IsInputUnderWay = inputCache_->IsInputUnderWay();
}

bool BaseSimulationRateManager::IsFrameDue() const {
  return stepwatch_.Elapsed() > static_cast<double>(game_.FrameEndTime());
}

int32_t BaseSimulationRateManager::Buffer() const { return inputCache_->LatestReadyFrame() - game_.CurrentFrame(); }

bool BaseSimulationRateManager::CollectInputs() {
  // Bots act when a frame is observed. Finishing it first keeps their commands independent of the device's speed.
  game_.FinishFrame();
  if (game_.GameFinished()) {
    game_.StartSimulateFrame(nullptr);
    return false;
  }
  if (lastStoredFrame_ != game_.CurrentFrame()) {
    lastStoredFrame_ = game_.CurrentFrame();
    for (ICommandRecorder* recorder : inputRecorders_) {
      inputCache_->Store(lastStoredFrame_ + inputFrameDelay_, recorder->FlushInputs());
    }
  }
  return true;
}

bool BaseSimulationRateManager::TryStartFrame() {
  const int32_t next = game_.CurrentFrame() + 1;
  if (!inputCache_->HasInput(next)) return false;
  lastFrameTime_ = stepwatch_.Elapsed();
  game_.StartSimulateFrame(&inputCache_->Get(next));
  inputCache_->Release(next);
  return true;
}

void BaseSimulationRateManager::NoteTimes() {
  simulationData_.ModelTime = static_cast<float>(game_.CurrentTime());
  simulationData_.ViewTime = static_cast<float>(stepwatch_.Elapsed());
}

LocalSimulationRateManager::LocalSimulationRateManager(std::vector<ICommandRecorder*> inputRecorders,
                                                       GameController& game, int32_t inputFrameDelay)
    : BaseSimulationRateManager(std::move(inputRecorders), game, std::make_unique<LocalInputCache>(game.PlayerCount()),
                                inputFrameDelay) {
  for (int32_t i = 0; i < inputFrameDelay_; ++i) inputCache_->StoreEmpty(game_.CurrentFrame() + i);
}

void LocalSimulationRateManager::Pace() {
  // After a stall the clock is ahead, and the frames that are due must wait for the end of a pause too.
  if (Pause() || !IsFrameDue()) return;
  const double backlog = stepwatch_.Elapsed() - static_cast<double>(game_.FrameEndTime());
  if (backlog > LONGEST_BACKLOG) stepwatch_.AddTime(LONGEST_BACKLOG - backlog);
  NoteTimes();
  if (CollectInputs()) TryStartFrame();
}

}  // namespace game
