// The input of a match: what the players do in each frame.
#pragma once

#include <optional>
#include <vector>

#include "simulation/match/game_command.h"

namespace game {

// ---- Of a whole match

/// It is an error if the frame has input already.
void AddFrame(core::GameInput* input, int32_t frame, const core::GameInputFrame& frameInput);
/// None if nobody did anything in that frame.
const core::GameInputFrame* GetFrame(const core::GameInput& input, int32_t frame);

// ---- Of all players in one frame

/// It is an error if the frame has input of that player already.
void Add(core::GameInputFrame* frame, const core::PlayerInputFrame& input);
/// None if the frame has none of that player.
const core::PlayerInputFrame* GetPlayerInput(const core::GameInputFrame& frame, int32_t playerNumber);
/// Whether anybody does anything.
bool HasInput(const core::GameInputFrame& frame);

// ---- Of one player in one frame

/// Of the commands of one kind for one entity only the last stays.
void AddCommand(core::PlayerInputFrame* input, const GameCommand& command);
/// One frame in which all happens that happened in these, one after the other. None for no frames. What is no command
/// stays as it is; the match refuses it.
std::optional<core::PlayerInputFrame> Merge(const std::vector<core::PlayerInputFrame>& frames);

}  // namespace game
