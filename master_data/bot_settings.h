// Look-ups for generating bots, which fill the empty seats of a siege. They throw if the setting is missing.
#pragma once

#include "schemas/configuration.pb.h"
#include "simulation/math/fixed.h"

namespace game {

/// The last tier whose minimum the rating reaches, or the first tier if it reaches none.
const core::BotEloTier& GetBotEloTier(const core::BotSettings& settings, int32_t elo);
/// Difficulty 0 gives the first tier, and 1 the last.
const core::BotDifficultyTier& GetBotDifficultyTier(const core::BotSettings& settings, Fixed difficulty);
const core::BotUnitRaritySettings& GetUnitRaritySettings(const core::BotSettings& settings, core::RarityType rarity);

}  // namespace game
