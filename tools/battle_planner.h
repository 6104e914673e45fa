#pragma once

#include <string>
#include <vector>

#include "schemas/battles.pb.h"
#include "simulation/match/game_model.h"

namespace game {

/// The record from which the planned battle is built: players, battle and seed, but no input yet.
dtos::validation::MatchRecord BeginRecord(const core::BattlePlan& plan, int32_t seed);

/// Produces the input of all players of a match from a plan.
class BattlePlanner {
 public:
  /// The plan must outlive the planner.
  BattlePlanner(const core::BattlePlan& plan, GameModel* match);

  /// The input for the next frame, or null if there is none. Valid until the next call.
  const core::GameInputFrame* NextInput();

 private:
  struct Commander {
    PlayerFaction* Player;
    const core::PlannedPlayer* Plan;
    int NextOrder = 0;
  };

  /// Adds the next order to the input if it is due and possible. Returns whether it did.
  bool GiveNextOrder(Commander* commander, core::PlayerInputFrame* input);
  void Aim(const PlayerFaction& player, const core::SFixed2& target, core::PlayerInputFrame* input);

  GameModel* match_;
  std::vector<Commander> commanders_;
  core::GameInputFrame input_;
};

}  // namespace game
