#pragma once

#include <deque>
#include <vector>

#include "simulation/match/faction_manager.h"
#include "simulation/match/game_command.h"
#include "simulation/match/recorder.h"

namespace game {

/// Executes the players' commands, each at its exact time. Commands are untrusted, so this class validates them and
/// rejects any that would break the match, in the same way on every device.
class PlayerInputProcessor {
 public:
  // How many commands one player may send; the rest is refused unread. A finger that drags sends one in each frame.
  // The total is limited too: a player starts with the reserve and gains the sustained number with every frame. That
  // bounds the size of a record and the time to replay it.
  static constexpr int32_t MAX_COMMANDS_PER_FRAME = 128;
  static constexpr int32_t COMMAND_RESERVE = 20'000;
  static constexpr int32_t SUSTAINED_COMMANDS_PER_FRAME = 4;

  /// Raised for a rejected command, with the player's number and the command as received. A command that is merely
  /// mistimed, or refers to an entity that is gone, is ignored without this event.
  /// Of a player's commands over the limit, only the first in each frame is reported.
  Event<int32_t, const google::protobuf::Any&> InvalidCommand;

  PlayerInputProcessor(Scene* scene, FactionManager* factionManager, Recorder* recorder)
      : scene_(scene),
        factionManager_(factionManager),
        recorder_(recorder),
        quotas_(factionManager->PlayerFactions().size() + 1) {}

  /// Call this from an action of the current frame. The input must stay alive until the frame ends.
  void ProcessInput(const core::GameInputFrame& input);

  /// The input of the last frame without the commands that were unreadable, over the limit or of no player. It replays
  /// the same, so record this one: otherwise an opponent could make the record as large as they like.
  core::GameInputFrame AcceptedInput() const;

 private:
  struct Quota {
    int64_t UsedInMatch = 0;
    int32_t UsedInFrame = 0;
    bool IsExceeded = false;  // in this frame
  };
  struct Order {
    int32_t PlayerNumber;
    PlayerFaction* Player;  // null if there is no such player
    const google::protobuf::Any* Packed;
    GameCommand Command;
  };

  void ProcessPlayerInput(const core::PlayerInputFrame& input);
  void ProcessCommand(int32_t playerNumber, const google::protobuf::Any& packed);

  // These execute one command each, and return false if it is invalid.

  bool Execute(PlayerFaction* player, const core::PreviewDeployCommand& command);
  bool Execute(PlayerFaction* player, const core::DeployCommand& command);
  bool Execute(PlayerFaction* player, const core::CancelPreviewCommand& command);
  bool Execute(PlayerFaction* player, const core::StartAimCommand& command);
  bool Execute(PlayerFaction* player, const core::AimCommand& command);
  bool Execute(PlayerFaction* player, const core::StopAimCommand& command);
  bool Execute(PlayerFaction* player, const core::ForfeitCommand& command);
  bool Execute(PlayerFaction* player, const core::DebugWinCommand& command);
  bool Execute(PlayerFaction* player, const core::DebugDrawCommand& command);

  /// The aim group with that id, or null if it doesn't exist or doesn't belong to the player.
  Entity* GetAimGroup(const PlayerFaction* player, const std::string& entityId) const;

  Scene* scene_;
  FactionManager* factionManager_;
  Recorder* recorder_;
  std::deque<Order> orders_;  // the commands of the current frame
  int32_t ordersFrame_ = -1;
  std::vector<Quota> quotas_;  // by player number; all numbers without a player share the last
};

}  // namespace game
