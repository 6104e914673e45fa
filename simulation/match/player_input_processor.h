#pragma once

#include <deque>

#include "simulation/match/faction_manager.h"
#include "simulation/match/game_command.h"
#include "simulation/match/recorder.h"

namespace game {

/// Carries out the players' commands, each at its exact time. Commands come from other players, so this is the door at
/// which everything is refused that a match couldn't survive, on every device alike.
class PlayerInputProcessor {
 public:
  /// Gets the number of the player whose command was refused, and the command as it came. One that merely comes too
  /// late or is about something that is gone has no effect, and nobody hears of it.
  Event<int32_t, const google::protobuf::Any&> InvalidCommand;

  PlayerInputProcessor(Scene* scene, FactionManager* factionManager, Recorder* recorder)
      : scene_(scene), factionManager_(factionManager), recorder_(recorder) {}

  /// To be called while the actions of a frame run. The input has to live until the frame is over.
  void ProcessInput(const core::GameInputFrame& input);

 private:
  struct Order {
    int32_t PlayerNumber;
    PlayerFaction* Player;  // none if there is no such player
    const google::protobuf::Any* Packed;
    GameCommand Command;
  };

  void ProcessCommand(int32_t playerNumber, const google::protobuf::Any& packed);

  // These do what a player asked for. False if the command has to be refused.

  bool Execute(PlayerFaction* player, const core::PreviewDeployCommand& command);
  bool Execute(PlayerFaction* player, const core::DeployCommand& command);
  bool Execute(PlayerFaction* player, const core::CancelPreviewCommand& command);
  bool Execute(PlayerFaction* player, const core::StartAimCommand& command);
  bool Execute(PlayerFaction* player, const core::AimCommand& command);
  bool Execute(PlayerFaction* player, const core::StopAimCommand& command);
  bool Execute(PlayerFaction* player, const core::ForfeitCommand& command);
  bool Execute(PlayerFaction* player, const core::DebugWinCommand& command);
  bool Execute(PlayerFaction* player, const core::DebugDrawCommand& command);

  /// The aim group, or none if there is none of that id or it isn't the player's.
  Entity* GetAimGroup(const PlayerFaction* player, const std::string& entityId) const;

  Scene* scene_;
  FactionManager* factionManager_;
  Recorder* recorder_;
  std::deque<Order> orders_;  // of this frame
};

}  // namespace game
