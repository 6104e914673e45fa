#include "client/battle/runner/network_simulation_rate_manager.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "base/log.h"
#include "client/battle/runner/game_controller.h"
#include "client/battle/runner/network_input_cache.h"
#include "client/connection/network_connection.h"
#include "client/platform/analytics_service.h"
#include "engine/app/services.h"
#include "engine/core/clock.h"

namespace game {
namespace {

/// By how many seconds the clock may be ahead of all that the relay has sent.
constexpr double LONGEST_LEAD = 0.5;
/// How many frames are kept in hand at the most. With more, the player's units would come too late.
constexpr int32_t LARGEST_BUFFER = 6;

std::string FormatAverage(double total, int64_t count, int decimals) {
  return count == 0 ? "NaN" : fmt::format("{:.{}f}", total / static_cast<double>(count), decimals);
}

}  // namespace

NetworkSimulationRateManager::NetworkSimulationRateManager(std::vector<ICommandRecorder*> inputRecorders,
                                                           GameController& game, int32_t inputFrameDelay,
                                                           int32_t simulationBuffer, NetworkConnection& connection)
    : BaseSimulationRateManager(std::move(inputRecorders), game,
                                std::make_unique<NetworkInputCache>(game.PlayerCount(), connection), inputFrameDelay),
      simulationBuffer_(simulationBuffer),
      connection_(&connection),
      lowestBufferSize_(simulationBuffer) {}

void NetworkSimulationRateManager::Pace() {
  const bool wasHeldUp = std::exchange(simulationData_.ConnectionIssue, false);
  if (stepwatch_.IsRunning()) {
    if (!IsFrameDue() && Buffer() > simulationBuffer_) {
      const auto duration = static_cast<float>(game_.FrameDuration());
      Log::Info("[NetworkSimulationRateManager] Running behind: forwarding time {}", duration);
      stepwatch_.AddTime(duration);
    }
    if (IsFrameDue()) {
      // The link is too uneven for the frames in hand. The clock waits for the late one, so there are more from now on.
      // After a real break, the match catches up instead.
      const double delay = stepwatch_.Elapsed() - static_cast<double>(game_.FrameEndTime());
      if (wasHeldUp && Buffer() > 0 && delay < LONGEST_LEAD && simulationBuffer_ < LARGEST_BUFFER) {
        ++simulationBuffer_;
        stepwatch_.AddTime(-delay);
      }
      if (CollectInputs()) StartDueFrames();
      NoteTimes();
    }
  } else if (inputCache_->HasInput(game_.CurrentFrame() + simulationBuffer_)) {
    Log::Info("[NetworkSimulationRateManager] Starting stepwatch");
    stepwatch_.Start();
  }
  if (stepwatch_.IsRunning() && !game_.GameFinished()) TakeSamples();
}

void NetworkSimulationRateManager::StartDueFrames() {
  if (Buffer() > simulationBuffer_ + REWIND_FRAME_AMOUNT) {
    Log::Info("[NetworkSimulationRateManager] Forwarding simulation by {} frames", Buffer());
    while (Buffer() > simulationBuffer_) TryStartFrame();
    // A player who joins late has a clock near zero. The match would stand still until that has caught up.
    stepwatch_.AddTime(std::max(0.0, static_cast<double>(game_.FrameStartTime()) - stepwatch_.Elapsed()));
  } else if (TryStartFrame()) {
    // After a restart, the relay goes on where it stopped. If the clock stayed ahead, no frame would ever be in hand
    // again, and each that is a little late would halt the match.
    const auto due = static_cast<double>(game_.FrameEndTime());
    if (Buffer() == 0 && stepwatch_.Elapsed() - due > LONGEST_LEAD) {
      const double reserve = simulationBuffer_ * static_cast<double>(game_.FrameDuration());
      stepwatch_.AddTime(due - reserve - stepwatch_.Elapsed());
    }
  } else {
    simulationData_.ConnectionIssue = true;
    connectionLostTimer_ += Time().DeltaTime();
  }
}

void NetworkSimulationRateManager::TakeSamples() {
  const Pinger::Milliseconds ping = connection_ ? connection_->ConnectionPinger().LatestRTTMs() : Pinger::LOST;
  if (!simulationData_.ConnectionIssue && ping != Pinger::LOST) {
    totalPingTime_ += ping.count();
    ++totalPingSamples_;
  }
  totalBufferedFrames_ += Buffer();
  ++totalBufferSamples_;
  lowestBufferSize_ = std::min(lowestBufferSize_, Buffer());
}

void NetworkSimulationRateManager::Dispose() {
  // Not `Services::Get<>`, which throws while the client is closing.
  if (auto* analytics = static_cast<AnalyticsService*>(Services::Get(typeid(AnalyticsService)))) {
    analytics->SendEvent(
        "MultiplayerMatchNetworkLog",
        {{"lowestBufferSize", std::to_string(lowestBufferSize_)},
         {"averageBufferSize", FormatAverage(static_cast<double>(totalBufferedFrames_), totalBufferSamples_, 3)},
         {"connectionLostTimer", fmt::format("{:.3f}", connectionLostTimer_)},
         {"averagePing", FormatAverage(totalPingTime_, totalPingSamples_, 0)}});
  }
  BaseSimulationRateManager::Dispose();
}

}  // namespace game
