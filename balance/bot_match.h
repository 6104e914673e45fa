#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "master_data/battle.h"
#include "master_data/bot_generation.h"
#include "schemas/match_validation.pb.h"

namespace game {

struct BotMatchResult {
  int32_t Winner = -1;  // the side; negative for a draw, or if the fortress held
  double Seconds = 0;
};

/// How long the match lasted.
double GetSeconds(const BattleData& data, const core::MatchResult& result);

/// Plays a battle to its end, with one of the bots on each side in their order. Sides that are left over get the bots
/// that the game would generate. Thread-safe.
BotMatchResult PlayBotMatch(const BattleData& data, const std::string& battleId, int32_t seed,
                            std::vector<GeneratedBot> bots);

/// The same for players who have their ids already. Returns what a client would send to the server after the match.
/// `watch` is called after each frame.
dtos::validation::ValidateGame RecordBotMatch(const BattleData& data, const std::string& battleId, int32_t seed,
                                              std::vector<GeneratedBot> bots,
                                              const std::function<void(GameModel&)>& watch = {});

}  // namespace game
