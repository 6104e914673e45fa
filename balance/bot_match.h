#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "master_data/battle.h"
#include "master_data/bot_generation.h"

namespace game {

struct BotMatchResult {
  int32_t Winner = -1;  // the side; negative for a draw, or if the fortress held
  double Seconds = 0;
};

/// Plays a battle to its end, with one of the bots on each side in their order. Sides that are left over get the bots
/// that the game would generate. Thread-safe.
BotMatchResult PlayBotMatch(const BattleData& data, const std::string& battleId, int32_t seed,
                            std::vector<GeneratedBot> bots);

}  // namespace game
