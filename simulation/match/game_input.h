// The input of a match: what the players do in each frame.
#pragma once

#include <optional>
#include <vector>

#include "simulation/match/game_command.h"

namespace game {

// ---- Input of a whole match

/// Throws if the frame has input already.
void AddFrame(core::GameInput* input, int32_t frame, const core::GameInputFrame& frameInput);
/// Returns null if there is no input for that frame.
const core::GameInputFrame* GetFrame(const core::GameInput& input, int32_t frame);

// ---- Input of all players in one frame

/// Throws if the frame has input from that player already.
void Add(core::GameInputFrame* frame, const core::PlayerInputFrame& input);
/// Returns null if the frame has no input from that player.
const core::PlayerInputFrame* GetPlayerInput(const core::GameInputFrame& frame, int32_t playerNumber);
/// Whether any player has a command in the frame.
bool HasInput(const core::GameInputFrame& frame);

// ---- Input of one player in one frame

/// Appends the command, and removes earlier commands of the same kind for the same entity.
void AddCommand(core::PlayerInputFrame* input, const GameCommand& command);
/// Compresses consecutive frames into one, keeping the order of their commands. Returns nullopt for an empty list.
/// Invalid commands are copied unchanged; the match rejects them later.
std::optional<core::PlayerInputFrame> Merge(const std::vector<core::PlayerInputFrame>& frames);

}  // namespace game
