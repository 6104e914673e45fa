// How players are made up for a siege that has too few. It is an error if there is no setting to answer with.
#pragma once

#include "schemas/configuration.pb.h"
#include "simulation/math/fixed.h"

namespace game {

/// The last one that the rating reaches, or the first if it reaches none.
const core::BotEloTier& GetBotEloTier(const core::BotSettings& settings, int32_t elo);
/// From the first for 0 to the last for 1.
const core::BotDifficultyTier& GetBotDifficultyTier(const core::BotSettings& settings, Fixed difficulty);
const core::BotUnitRaritySettings& GetUnitRaritySettings(const core::BotSettings& settings, core::RarityType rarity);

}  // namespace game
