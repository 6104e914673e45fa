/*
 * Routes the local player's input through the relay and fills the cache from what comes back.
 * Store only queues and sends an input; it enters a frame when OnFrame receives it again, and
 * Confirm then takes it off unconfirmed_. A disconnect stops the sending until OnMatchStart has
 * gone through the relay's buffered frames and sent the rest of the queue in order.
 */
#include "client/battle/runner/network_input_cache.h"

#include <string>
#include <utility>

#include "base/log.h"
#include "client/connection/network_connection.h"
#include "protocol/relayed_match.h"
#include "schemas/protocol/match_relay.pb.h"

namespace game {

NetworkInputCache::NetworkInputCache(int32_t playerCount, NetworkConnection& connection)
    : BaseInputCache(playerCount), connection_(&connection) {
  connection.Subscribe<&NetworkInputCache::OnFrame>(msgtypes::MultiplayerFrame, this);
  connection.Subscribe<&NetworkInputCache::OnMatchStart>(msgtypes::MultiplayerMatchStart, this);
  connection.ConnectionDisconnected.Subscribe(this, [this] { isInterrupted_ = true; });
}

void NetworkInputCache::Store(int32_t frame, const core::PlayerInputFrame& input) {
  if (input.scommands().empty() || !connection_) return;
  core::MultiplayerInput& message = unconfirmed_.emplace_back();
  message.set_frame(frame);
  *message.mutable_input() = input;
  if (!isInterrupted_) connection_->SendMsg(msgtypes::MultiplayerInput, message);
}

void NetworkInputCache::Dispose() {
  if (connection_) connection_->UnsubscribeAll(this);
}

void NetworkInputCache::OnFrame(const dtos::multiplayer::MultiplayerFrame& frame) {
  if (frame.frame() <= LatestReadyFrame()) return;  // after a reconnection, the relay sends all frames again
  const core::GameInputFrame relayed = ReadRelayedFrame(frame, PlayerCount());
  for (const core::PlayerInputFrame& input : relayed.players()) Keep(frame.frame(), input);
  // The first input wins, so this only fills gaps: with players 0 and 1 and input from 0 alone,
  // player 1 gets an empty one and the frame is ready.
  StoreEmpty(frame.frame());
  Confirm(frame);
}

void NetworkInputCache::Confirm(const dtos::multiplayer::MultiplayerFrame& frame) {
  for (const std::string& bytes : frame.input()) {
    core::MultiplayerInput relayed;
    if (unconfirmed_.empty() || !relayed.ParseFromString(bytes)) continue;
    // Inputs arrive in order. So the relay has had the player's earlier ones too, even if it dropped them.
    std::erase_if(unconfirmed_, [&](const core::MultiplayerInput& sent) {
      // When player 0's input for frame 7 comes back, that player's entries for 5 and 7 go and the
      // one for 9 stays.
      return sent.input().playernumber() == relayed.input().playernumber() && sent.frame() <= relayed.frame();
    });
  }
}

void NetworkInputCache::OnMatchStart(const dtos::multiplayer::MatchStart& start) {
  Log::Info("[NetworkInputCache] Received match start...");
  if (!start.msgs().empty()) Log::Info("[NetworkInputCache] Match start contained buffered messages.");
  // The frames come first, because they confirm what the relay already has; resending before that
  // would give it the same input twice.
  for (const dtos::multiplayer::MultiplayerFrame& frame : start.msgs()) OnFrame(frame);
  if (!std::exchange(isInterrupted_, false)) return;
  for (const core::MultiplayerInput& input : unconfirmed_) connection_->SendMsg(msgtypes::MultiplayerInput, input);
}

}  // namespace game
