/*
 * Turns the packed commands of a frame into actions on the recorder. ProcessInput charges each
 * command to a quota, unpacks it and records it for its moment within the frame. When the action
 * runs, the matching Execute tests the command against the state of the match at that moment, so
 * the effects of earlier commands count. The actions point into orders_ and into the input
 * message, so both must stay unchanged until the frame's actions have run.
 */
#include "simulation/match/player_input_processor.h"

#include <utility>

#include "simulation/entities/entity_extensions.h"
#include "simulation/math/stored_fixed.h"

namespace game {
namespace {

// These are the commands whose Execute copes with a null player, because GetAimGroup tests for it.
// The others dereference the player.
bool IsAiming(const GameCommand& command) {
  return std::holds_alternative<core::StartAimCommand>(command) || std::holds_alternative<core::AimCommand>(command) ||
         std::holds_alternative<core::StopAimCommand>(command);
}

}  // namespace

void PlayerInputProcessor::ProcessInput(const core::GameInputFrame& input) {
  orders_.clear();
  ordersFrame_ = recorder_->CurrentFrame();
  // Keeps the match total and resets the rest to the defaults.
  for (Quota& quota : quotas_) quota = {.UsedInMatch = quota.UsedInMatch};
  for (const core::PlayerInputFrame& player : input.players()) ProcessPlayerInput(player);
}

void PlayerInputProcessor::ProcessPlayerInput(const core::PlayerInputFrame& input) {
  const int32_t number = input.playernumber();
  // The number comes from the input, so it serves as an index only if a player with that number
  // exists.
  Quota& quota = factionManager_->GetPlayerFaction(number) ? quotas_[static_cast<size_t>(number)] : quotas_.back();
  // In frame 100 this is 20,000 + 4 * 100 = 20,400 commands since the start of the match.
  const int64_t allowedInMatch = COMMAND_RESERVE + int64_t{SUSTAINED_COMMANDS_PER_FRAME} * recorder_->CurrentFrame();
  for (const google::protobuf::Any& packed : input.scommands()) {
    if (quota.UsedInFrame == MAX_COMMANDS_PER_FRAME || quota.UsedInMatch >= allowedInMatch) {
      // The flag belongs to the quota, not to this call, so a player who is listed twice in a
      // frame gets neither a second allowance nor a second report.
      if (!std::exchange(quota.IsExceeded, true)) InvalidCommand.Raise(number, packed);
      return;
    }
    ++quota.UsedInFrame;
    ++quota.UsedInMatch;
    ProcessCommand(number, packed);
  }
}

core::GameInputFrame PlayerInputProcessor::AcceptedInput() const {
  core::GameInputFrame accepted;
  // Without a ProcessInput call in this frame, orders_ still holds the commands of an older one,
  // which must not be returned again.
  if (ordersFrame_ != recorder_->CurrentFrame()) return accepted;
  core::PlayerInputFrame* input = nullptr;
  for (const Order& order : orders_) {
    if (!order.Player) continue;
    // Starts a new entry when the player changes, which keeps the order of the commands: orders of
    // players 0, 0 and 1 give two entries, with two commands and one.
    if (!input || input->playernumber() != order.PlayerNumber) {
      input = accepted.add_players();
      input->set_playernumber(order.PlayerNumber);
    }
    *input->add_scommands() = PackCommand(order.Command);
  }
  return accepted;
}

void PlayerInputProcessor::ProcessCommand(int32_t playerNumber, const google::protobuf::Any& packed) {
  std::optional<GameCommand> command = ReadCommand(packed);
  PlayerFaction* player = factionManager_->GetPlayerFaction(playerNumber);
  // An aim command from an unknown player isn't reported as invalid: that player owns no aim group, so it is ignored.
  if (!command || (!player && !IsAiming(*command))) {
    InvalidCommand.Raise(playerNumber, packed);
    return;
  }
  // A progress of 0.5 in a frame from 2.0 to 2.1 gives the time 2.05.
  const Fixed time = Fixed::Lerp(recorder_->FrameStartTime(), recorder_->FrameEndTime(), FrameProgress(*command));
  // The recorded action keeps this pointer. It stays valid while more orders are added, because a
  // deque doesn't move its elements on emplace_back; a vector could.
  const Order* order = &orders_.emplace_back(Order{playerNumber, player, &packed, std::move(*command)});
  recorder_->Record(time, [this, order] {
    const auto execute = [&](const auto& message) { return Execute(order->Player, message); };
    if (!std::visit(execute, order->Command)) InvalidCommand.Raise(order->PlayerNumber, *order->Packed);
  });
}

bool PlayerInputProcessor::Execute(PlayerFaction* player, const core::PreviewDeployCommand& command) {
  // Returning true ignores the command without a report: it may merely have come too early, or
  // after the last such unit was deployed.
  if (!player->CanDeploy(command.sentity(), recorder_->CurrentTime())) return true;
  const Fixed3 position = ToFixed(command.sposition());
  if (!IsMeasurable(position.X0Z()) || !player->CanPreview(command.sentity())) return false;
  player->Preview(command.sentity(), position);
  return true;
}

bool PlayerInputProcessor::Execute(PlayerFaction* player, const core::DeployCommand& command) {
  if (!player->CanDeploy(command.sentity(), recorder_->CurrentTime())) return true;
  const Fixed3 position = ToFixed(command.sposition());
  // Only powers need this test: a unit's position is clamped to the player's deployment area.
  if (player->HasPower(command.sentity()) && !IsMeasurable(position.X0Z())) return false;
  // Deploy would throw if there is no room, and an exception from an action would end the
  // simulation for everyone. This test turns that case into a rejected command.
  if (!player->HasRoomFor(command.sentity(), position)) return false;
  player->Deploy(command.sentity(), position);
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
  // Tested before the group is looked up, so a bad target is reported even if the group is gone.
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
  // Comes before the debug test, so after the player has won or lost the command is ignored,
  // whoever sent it.
  if (player->Won() || player->Lost()) return true;
  if (!player->DebugFaction()) return false;
  player->DebugWin();
  return true;
}

bool PlayerInputProcessor::Execute(PlayerFaction* player, const core::DebugDrawCommand&) {
  if (!player->DebugFaction()) return false;
  // Includes the sender, so that no player is left as the winner.
  for (const auto& other : factionManager_->PlayerFactions()) other->Forfeit();
  return true;
}

Entity* PlayerInputProcessor::GetAimGroup(const PlayerFaction* player, const std::string& entityId) const {
  // This is the id of an entity in the scene, not a blueprint id as in the deploy commands.
  Entity* entity = scene_->Get(entityId);
  return player && entity && IsAimGroup(entity) && game::GetFaction(entity) == player ? entity : nullptr;
}

}  // namespace game
