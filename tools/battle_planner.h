#pragma once

#include <string>
#include <vector>

#include "schemas/battles.pb.h"
#include "simulation/match/game_model.h"

namespace game {

/// The record with which the planned battle begins.
dtos::validation::MatchRecord BeginRecord(const core::BattlePlan& plan, int32_t seed);

/// Plays a match for all its players, as a plan says.
class BattlePlanner {
 public:
  /// The plan has to outlive it.
  BattlePlanner(const core::BattlePlan& plan, GameModel* match);

  /// What the players do in the next frame, or none. It stays until the next call.
  const core::GameInputFrame* NextInput();

 private:
  struct Commander {
    PlayerFaction* Player;
    const core::PlannedPlayer* Plan;
    int NextOrder = 0;
  };

  /// Adds the next order to the input, if the player can already give it.
  bool GiveNextOrder(Commander* commander, core::PlayerInputFrame* input);
  void Aim(const PlayerFaction& player, const core::SFixed2& target, core::PlayerInputFrame* input);

  GameModel* match_;
  std::vector<Commander> commanders_;
  core::GameInputFrame input_;
};

}  // namespace game
