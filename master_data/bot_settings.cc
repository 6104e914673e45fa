/*
 * Picks entries of the bot settings by rating, difficulty or rarity, and returns references into
 * `settings`, which must therefore outlive them.
 */
#include "master_data/bot_settings.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

namespace game {
namespace {

constexpr const char* NO_TIERS = "[BotSettings] No bot tiers defined in the game-config";

}  // namespace

const core::BotEloTier& GetBotEloTier(const core::BotSettings& settings, int32_t elo) {
  if (settings.elotiers().empty()) throw std::runtime_error(NO_TIERS);
  // Searches from the end, so the minima should rise along the list. With 0, 1000 and 2000, a
  // rating of 1500 passes over index 2 and stops at 1.
  int index = settings.elotiers_size() - 1;
  while (index > 0 && settings.elotiers(index).minelo() > elo) --index;
  return settings.elotiers(index);
}

const core::BotDifficultyTier& GetBotDifficultyTier(const core::BotSettings& settings, Fixed difficulty) {
  const int count = settings.difficultytiers_size();
  if (count == 0) throw std::runtime_error(NO_TIERS);
  // With 4 tiers, 0.7 gives 2.8 and so index 3. Difficulty 1 gives 4, which is one too far and is
  // cut to 3.
  const int index = std::min(count - 1, Fixed::RoundToInt(count * difficulty));
  if (index < 0) throw std::out_of_range("[BotSettings] No tier for difficulty: " + difficulty.ToString());
  return settings.difficultytiers(index);
}

const core::BotUnitRaritySettings& GetUnitRaritySettings(const core::BotSettings& settings, core::RarityType rarity) {
  for (const core::BotUnitRaritySettings& each : settings.raritysettings()) {
    if (each.rarity() == rarity) return each;
  }
  // The name is empty for a number outside the enum, so the number is shown instead.
  const std::string& name = core::RarityType_Name(rarity);
  throw std::runtime_error(fmt::format("[BotSettings] No settings for rarity: {}",
                                       name.empty() ? std::to_string(static_cast<int>(rarity)) : name));
}

}  // namespace game
