// What a player can do in a match. Commands travel and are recorded in packed form.
#pragma once

#include <optional>
#include <string>
#include <variant>

#include "schemas/input.pb.h"
#include "simulation/math/fixed.h"

namespace game {

using GameCommand = std::variant<core::PreviewDeployCommand, core::DeployCommand, core::CancelPreviewCommand,
                                 core::StartAimCommand, core::AimCommand, core::StopAimCommand, core::ForfeitCommand,
                                 core::DebugWinCommand, core::DebugDrawCommand>;

/// In bytes, without the name of its type. That leaves room for an id of 70 characters.
inline constexpr size_t MAX_COMMAND_SIZE = 128;

/// None if it is no command. Packed commands come from other players, so they may hold anything.
std::optional<GameCommand> ReadCommand(const google::protobuf::Any& packed);
google::protobuf::Any PackCommand(const GameCommand& command);

/// When it takes effect: from 0 at the start of its frame to 1 at the end.
Fixed FrameProgress(const GameCommand& command);
void SetFrameProgress(GameCommand* command, Fixed progress);

/// What the command is about, or none if it is about no entity.
const std::string* EntityID(const GameCommand& command);

}  // namespace game
