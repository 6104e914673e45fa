// The actions that a player can take in a match. Commands are sent and recorded packed in an `Any`.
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

/// Returns nullopt if the message isn't a valid command. Packed commands come from other players and are untrusted.
std::optional<GameCommand> ReadCommand(const google::protobuf::Any& packed);
google::protobuf::Any PackCommand(const GameCommand& command);

/// When the command takes effect: from 0 at the start of its frame to 1 at the end.
Fixed FrameProgress(const GameCommand& command);
void SetFrameProgress(GameCommand* command, Fixed progress);

/// The id of the entity that the command refers to, or null if this kind of command has no entity.
const std::string* EntityID(const GameCommand& command);

}  // namespace game
