#pragma once

#include <cstdint>
#include <vector>

#include "master_data/game_data.h"
#include "protocol/wealth.h"
#include "schemas/players.pb.h"
#include "simulation/math/fixed.h"

namespace game {

struct CareerOptions {
  int32_t Days = 30;
  uint32_t Seed = 1;
  /// Buys a pack of hard currency on the first day, and a larger one each week.
  bool Pays = false;
  /// The difficulty of the bot that plays the battles.
  Fixed Skill = Fixed(0.6);
};

/// What the player had at the end of a day.
struct CareerDay {
  int32_t Sieges = 0;   // of the story, on all difficulties
  int32_t Defeats = 0;  // the most in one of these before its first win
  int32_t Units = 0;
  double ArmyLevel = 0;  // the average
  double Level = 0;      // of all units
  Wealth Owned;
  int32_t Keys = 0;    // in the forges
  int32_t Copies = 0;  // of units, for their next upgrades
  int32_t Catalysts = 0;
  // Beyond what all upgrades of the player's units will ever take.
  int32_t SpareCopies = 0;
  int32_t SpareCatalysts = 0;
  int32_t Rating = 0;
  // All so far.
  int32_t RankedMatches = 0;
  int32_t RankedWins = 0;
  double Hours = 0;  // in battles
  core::PlayableArmy Army;
};

/// Plays the game from the first day on, several times a day, through the requests of a client to a real server. The
/// same data and options give the same career. It takes a few seconds for each week. Thread-safe.
std::vector<CareerDay> PlayCareer(GameData data, const CareerOptions& options);

}  // namespace game
