#pragma once

#include "client/battle/runner/simulation_rate_manager.h"
#include "engine/core/object.h"

namespace game {

class NetworkConnection;

/// Paces a match by the frames that the relay sends. Its clock starts once a few are buffered, runs faster while more
/// are, and never pauses.
class NetworkSimulationRateManager final : public BaseSimulationRateManager {
 public:
  /// With more frames than this beyond the buffer, they are all simulated at once.
  static constexpr int32_t REWIND_FRAME_AMOUNT = 50;

  /// `simulationBuffer` is how many frames it keeps in hand at first. On an uneven link there are soon more.
  NetworkSimulationRateManager(std::vector<ICommandRecorder*> inputRecorders, GameController& game,
                               int32_t inputFrameDelay, int32_t simulationBuffer, NetworkConnection& connection);

  bool Pause() const override { return false; }
  void SetPause(bool) override {}
  /// Reports the quality of the connection to analytics.
  void Dispose() override;

 private:
  void Pace() override;
  void StartDueFrames();
  void TakeSamples();

  int32_t simulationBuffer_;
  Ref<NetworkConnection> connection_;
  int32_t lowestBufferSize_;
  int64_t totalBufferedFrames_ = 0;
  int64_t totalBufferSamples_ = 0;
  double totalPingTime_ = 0;  // in milliseconds
  int64_t totalPingSamples_ = 0;
  double connectionLostTimer_ = 0;
};

}  // namespace game
