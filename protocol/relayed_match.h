// How the relay's messages become a match. Every client and the server must do this in the same way.
#pragma once

#include <cstdint>
#include <string_view>

#include "schemas/input.pb.h"
#include "schemas/protocol/match_relay.pb.h"

namespace game {

/// The seed of the match, which is also the `matchID` of its record.
int32_t GetMatchSeed(std::string_view matchId);

/// The input that the frame is simulated with: one merged entry for each player who sent something, by ascending
/// player number. Unreadable and duplicate inputs are logged and skipped, as are those of an unknown player.
core::GameInputFrame ReadRelayedFrame(const dtos::multiplayer::MultiplayerFrame& frame, int32_t playerCount);

}  // namespace game
