#pragma once

#include "client/battle/runner/input_cache.h"
#include "engine/core/object.h"

namespace dtos::multiplayer {
class MatchStart;
class MultiplayerFrame;
}  // namespace dtos::multiplayer

namespace game {

class NetworkConnection;

/// Sends the local player's input to the match relay, and fills its frames only from what the relay sends back. So all
/// devices simulate the same frames.
class NetworkInputCache final : public Object, public BaseInputCache {
 public:
  /// Also takes the frames that arrived before it existed.
  NetworkInputCache(int32_t playerCount, NetworkConnection& connection);

  /// An input without commands isn't sent.
  void Store(int32_t frame, const core::PlayerInputFrame& input) override;
  void Dispose() override;

 private:
  void OnFrame(const dtos::multiplayer::MultiplayerFrame& frame);
  void OnMatchStart(const dtos::multiplayer::MatchStart& start);

  Ref<NetworkConnection> connection_;
};

}  // namespace game
