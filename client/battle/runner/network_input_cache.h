#pragma once

#include <vector>

#include "client/battle/runner/input_cache.h"
#include "engine/core/object.h"
#include "schemas/input.pb.h"

namespace dtos::multiplayer {
class MatchStart;
class MultiplayerFrame;
}  // namespace dtos::multiplayer

namespace game {

class NetworkConnection;

/// Sends the local player's input to the match relay, and fills its frames only from what the relay sends back. So all
/// devices simulate the same frames. Input that is lost with a broken link is sent again, since its card is gone.
class NetworkInputCache final : public Object, public BaseInputCache {
 public:
  /// Also takes the frames that arrived before it existed.
  NetworkInputCache(int32_t playerCount, NetworkConnection& connection);

  /// An input without commands isn't sent.
  void Store(int32_t frame, const core::PlayerInputFrame& input) override;
  bool IsInputUnderWay() const override { return !unconfirmed_.empty(); }
  void Dispose() override;

 private:
  void OnFrame(const dtos::multiplayer::MultiplayerFrame& frame);
  void OnMatchStart(const dtos::multiplayer::MatchStart& start);
  void Confirm(const dtos::multiplayer::MultiplayerFrame& frame);

  Ref<NetworkConnection> connection_;
  /// What the relay hasn't sent back yet, oldest first.
  std::vector<core::MultiplayerInput> unconfirmed_;
  /// From a break of the link until the relay has said what it received. Input waits meanwhile, to keep its order.
  bool isInterrupted_ = false;
};

}  // namespace game
