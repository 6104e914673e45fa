#include "simulation/match/player_input_processor.h"

#include "simulation/entities/entity_extensions.h"
#include "simulation/math/stored_fixed.h"

namespace game {
namespace {

bool IsAiming(const GameCommand& command) {
  return std::holds_alternative<core::StartAimCommand>(command) || std::holds_alternative<core::AimCommand>(command) ||
         std::holds_alternative<core::StopAimCommand>(command);
}

}  // namespace

void PlayerInputProcessor::ProcessInput(const core::GameInputFrame& input) {
  orders_.clear();
  for (const core::PlayerInputFrame& player : input.players()) {
    for (const google::protobuf::Any& packed : player.scommands()) ProcessCommand(player.playernumber(), packed);
  }
}

void PlayerInputProcessor::ProcessCommand(int32_t playerNumber, const google::protobuf::Any& packed) {
  std::optional<GameCommand> command = ReadCommand(packed);
  PlayerFaction* player = factionManager_->GetPlayerFaction(playerNumber);
  // Nobody has no siege engines, so it doesn't matter how nobody aims them.
  if (!command || (!player && !IsAiming(*command))) {
    InvalidCommand.Raise(playerNumber, packed);
    return;
  }
  const Fixed time = Fixed::Lerp(recorder_->FrameStartTime(), recorder_->FrameEndTime(), FrameProgress(*command));
  const Order* order = &orders_.emplace_back(Order{playerNumber, player, &packed, std::move(*command)});
  recorder_->Record(time, [this, order] {
    const auto execute = [&](const auto& message) { return Execute(order->Player, message); };
    if (!std::visit(execute, order->Command)) InvalidCommand.Raise(order->PlayerNumber, *order->Packed);
  });
}

bool PlayerInputProcessor::Execute(PlayerFaction* player, const core::PreviewDeployCommand& command) {
  if (!player->CanDeploy(command.sentity(), recorder_->CurrentTime())) return true;
  const Fixed3 position = ToFixed(command.sposition());
  if (!IsMeasurable(position.X0Z()) || !player->CanPreview(command.sentity())) return false;
  player->Preview(command.sentity(), position);
  return true;
}

bool PlayerInputProcessor::Execute(PlayerFaction* player, const core::DeployCommand& command) {
  if (!player->CanDeploy(command.sentity(), recorder_->CurrentTime())) return true;
  const Fixed3 position = ToFixed(command.sposition());
  // Units are pulled into the player's zone, wherever they are asked for.
  if (player->HasPower(command.sentity()) && !IsMeasurable(position.X0Z())) return false;
  try {
    player->Deploy(command.sentity(), position);
  } catch (const NoDeploySpaceError&) {
    return false;
  }
  return true;
}

bool PlayerInputProcessor::Execute(PlayerFaction* player, const core::CancelPreviewCommand& command) {
  player->RemovePreview(command.sentity());
  return true;
}

bool PlayerInputProcessor::Execute(PlayerFaction* player, const core::StartAimCommand& command) {
  if (Entity* group = GetAimGroup(player, command.sentity())) StartAiming(group);
  return true;
}

bool PlayerInputProcessor::Execute(PlayerFaction* player, const core::AimCommand& command) {
  const Fixed3 target = ToFixed(command.starget());
  if (!IsMeasurable(target)) return false;
  if (Entity* group = GetAimGroup(player, command.sentity())) SetAim(group, target);
  return true;
}

bool PlayerInputProcessor::Execute(PlayerFaction* player, const core::StopAimCommand& command) {
  if (Entity* group = GetAimGroup(player, command.sentity())) StopAiming(group);
  return true;
}

bool PlayerInputProcessor::Execute(PlayerFaction* player, const core::ForfeitCommand&) {
  if (!player->Won() && !player->Lost()) player->Forfeit();
  return true;
}

bool PlayerInputProcessor::Execute(PlayerFaction* player, const core::DebugWinCommand&) {
  if (player->Won() || player->Lost()) return true;
  if (!player->DebugFaction()) return false;
  player->DebugWin();
  return true;
}

bool PlayerInputProcessor::Execute(PlayerFaction* player, const core::DebugDrawCommand&) {
  if (!player->DebugFaction()) return false;
  for (const auto& other : factionManager_->PlayerFactions()) other->Forfeit();
  return true;
}

Entity* PlayerInputProcessor::GetAimGroup(const PlayerFaction* player, const std::string& entityId) const {
  Entity* entity = scene_->Get(entityId);
  return player && entity && IsAimGroup(entity) && game::GetFaction(entity) == player ? entity : nullptr;
}

}  // namespace game
