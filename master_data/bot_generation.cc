/*
 * Turns a match id, the settings and the joined players into bots that come out the same each
 * time. `GenerateBots` seeds one `RNG` per attempt, and `GenerateBot` picks the tiers with it and
 * passes it on to `GenerateArmy`, which shuffles the pool and takes the first units that fit. All
 * draws of a bot come from that one generator, so a draw that is added, removed or moved changes
 * those after it.
 */
#include "master_data/bot_generation.h"

#include <fmt/format.h>

#include <algorithm>
#include <limits>
#include <stdexcept>
#include <utility>

#include "master_data/bot_settings.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/math/stored_fixed.h"
#include "simulation/units/deployment_components.h"
#include "simulation/units/houses.h"

namespace game {

namespace ArmyGeneration {
namespace {

/// The first unit of the list that has the type and one of the houses.
const Entity* GetUnit(UnitType type, const std::vector<std::string>& allowedUnitIDs,
                      const IReadOnlyEntitySet& entityLookup, core::House primaryHouse, core::House secondaryHouse) {
  for (const std::string& id : allowedUnitIDs) {
    const Entity* unit = entityLookup.Get(id);
    // An unknown id is passed over like a unit that doesn't fit. The throw below is reached only
    // when the whole list has nothing to offer.
    if (!unit || !CanPick(unit) || GetUnitType(unit) != type) continue;
    if (GetHouse(unit) == primaryHouse || GetHouse(unit) == secondaryHouse) return unit;
  }
  throw std::runtime_error(
      fmt::format("[ArmyGeneration] No unit found that matches criteria, primary-house: {}, secondary-house: {}",
                  core::House_Name(primaryHouse), core::House_Name(secondaryHouse)));
}

// Draws nothing itself: the choice is random because `GenerateArmy` has shuffled the list, and the
// level boost is already in `level`.
void AddRandomUnitToArmy(core::PlayableArmy* army, UnitType type, int64_t level, core::House primaryHouse,
                         core::House secondaryHouse, const core::BotSettings& settings,
                         std::vector<std::string>* allowedUnitIDs, const IReadOnlyEntitySet& entityLookup) {
  const Entity* unit = GetUnit(type, *allowedUnitIDs, entityLookup, primaryHouse, secondaryHouse);
  level += GetUnitRaritySettings(settings, GetRarityType(unit)).extraunitlevels();
  // Without this the next call for the same type would find the same unit first again.
  std::erase(*allowedUnitIDs, unit->UID());
  core::PlayableUnit* added = army->add_units();
  added->set_id(unit->UID());
  // With a maximum of 10, level 12 becomes 10, and level -1 becomes 1.
  added->set_level(level < 1 ? 1 : static_cast<int32_t>(std::min<int64_t>(level, GetMaxLevel(unit))));
}

}  // namespace

// The order of the tests matters: an entity that passes several gets the first type, and one that
// passes none is a squad.
UnitType GetUnitType(const Entity* entity) {
  if (IsHero(entity)) return UnitType::Hero;
  if (IsConstruct(entity)) return UnitType::Construct;
  return IsZozizEngine(entity) ? UnitType::ZozizEngine : UnitType::Squad;
}

bool CanPick(const Entity* entity) {
  const auto* inventory = entity->TryGetComponent<InventoryUnitComponent>();
  return inventory && !inventory->IsHidden();
}

core::PlayableArmy GenerateArmy(RNG& random, const std::vector<core::House>& allowedHouses,
                                std::vector<std::string> allowedUnitIDs, const IReadOnlyEntitySet& entityLookup,
                                const core::BotSettings& settings, int32_t baseLevel, Fixed chanceForLevelBoost) {
  const core::House primary = RNGUtils::PickRandom(random, allowedHouses);
  std::vector<core::House> allies = allowedHouses;
  std::erase_if(allies, [&](core::House house) { return house == primary || house == GetOpposingHouse(primary); });
  // If no ally is left, this draw is skipped, and the shuffle gets the value that it would have
  // used.
  const core::House secondary = allies.empty() ? primary : RNGUtils::PickRandom(random, allies);
  RNGUtils::Shuffle(random, allowedUnitIDs);

  core::PlayableArmy army;
  // The order differs from the enum's values. It decides which level draw goes to which unit, so
  // it is part of the result.
  for (const UnitType type : {UnitType::Hero, UnitType::Squad, UnitType::Construct, UnitType::ZozizEngine}) {
    for (int i = 0; i < UNITS_OF_EACH_TYPE; ++i) {
      // One draw per unit, 8 for an army, even if the level is cut to the unit's maximum later.
      // The sum is 64 bits wide so that the boost can't overflow.
      const int64_t level = int64_t{baseLevel} + (random.Value() < chanceForLevelBoost ? 1 : 0);
      AddRandomUnitToArmy(&army, type, level, primary, secondary, settings, &allowedUnitIDs, entityLookup);
    }
  }
  return army;
}

}  // namespace ArmyGeneration

// Falls linearly from 17 at difficulty 0 to 0.5 at difficulty 1. Halfway it is 8.75.
Fixed GetDeployInterval(Fixed difficulty) { return Fixed::Lerp(17, Fixed::Half, difficulty); }

namespace BotGeneration {

// `settings` is a copy because tiers are cut off it: with only the first one left, `GetBotEloTier`
// returns that for any rating. If enough players have joined, the result is empty.
std::vector<GeneratedBot> GenerateBots(int32_t matchId, int32_t playerCount, const IReadOnlyEntitySet& entityLibrary,
                                       std::span<const core::ZozizPlayer> joined, core::BotSettings settings,
                                       bool isRanked) {
  while (!isRanked && settings.elotiers_size() > 1) settings.mutable_elotiers()->RemoveLast();
  std::vector<GeneratedBot> bots;
  // Each bot gets its own seed. With the same one they would have the same id, which a match doesn't allow.
  for (auto seed = static_cast<uint32_t>(matchId); std::ssize(joined) + std::ssize(bots) < playerCount; ++seed) {
    // Match 7 with two empty seats uses the seeds 7 and 8, and 9 as well if the first two bots get
    // the same id.
    RNG random(static_cast<int32_t>(seed));
    GeneratedBot bot = GenerateBot(random, entityLibrary, joined, settings, "");
    const auto hasSameId = [&](const GeneratedBot& other) { return other.Player.playerid() == bot.Player.playerid(); };
    if (std::ranges::none_of(bots, hasSameId)) bots.push_back(std::move(bot));
  }
  return bots;
}

GeneratedBot GenerateBot(RNG& random, const IReadOnlyEntitySet& entityLibrary,
                         std::span<const core::ZozizPlayer> otherPlayers, const core::BotSettings& settings,
                         const std::string& botName) {
  // The averages of an empty list are 0, so without this check the bot would silently be built on
  // rating 0 and level 0.
  if (otherPlayers.empty()) {
    throw std::invalid_argument("[BotGeneration] Unable to generate a bot without a other player to base it on");
  }
  return GenerateBot(random, entityLibrary, GetAverageElo(otherPlayers), GetAverageLevel(otherPlayers), settings,
                     botName);
}

GeneratedBot GenerateBot(RNG& random, const IReadOnlyEntitySet& entityLibrary, int32_t controlElo,
                         int32_t controlUnitLevel, const core::BotSettings& settings, const std::string& botName) {
  // The first draw. Its raw value picks the difficulty tier, and only the bot's final difficulty
  // is limited to the range of the rating tier.
  const Fixed difficulty = random.Value();
  const core::BotEloTier& eloTier = GetBotEloTier(settings, controlElo);
  const core::BotDifficultyTier& difficultyTier = GetBotDifficultyTier(settings, difficulty);
  const int64_t elo = int64_t{controlElo} + difficultyTier.relativeelo();
  const Fixed chanceForLevelBoost =
      Fixed::Min(ToFixed(difficultyTier.chanceforextralevel()), ToFixed(eloTier.maxchanceforextralevel()));
  std::vector<core::House> houses;
  for (int i = 0; i < eloTier.allowedhouses_size(); ++i) houses.push_back(eloTier.allowedhouses(i));

  GeneratedBot bot;
  // The second draw, which has to stay ahead of those for the army.
  bot.Player.set_playerid(fmt::format("bot_{}", ToStored(random.Value()).rawvalue()));
  bot.Player.set_isbot(true);
  bot.Player.set_playername(botName);
  // A rating of 100 with a relative one of -300 gives 0 rather than -200.
  bot.Player.set_playerelo(static_cast<int32_t>(std::clamp<int64_t>(elo, 0, std::numeric_limits<int32_t>::max())));
  *bot.Player.mutable_army() = ArmyGeneration::GenerateArmy(
      random, houses, {eloTier.sunitpool().begin(), eloTier.sunitpool().end()}, entityLibrary, settings,
      std::max(controlUnitLevel, eloTier.minunitlevel()), chanceForLevelBoost);
  bot.Difficulty = Fixed::Clamp(difficulty, ToFixed(eloTier.mindifficulty()), ToFixed(eloTier.maxdifficulty()));
  bot.UsePowers = eloTier.usepowers();
  return bot;
}

int32_t GetAverageElo(std::span<const core::ZozizPlayer> players) {
  int64_t sum = 0;
  for (const core::ZozizPlayer& player : players) sum += player.playerelo();
  return players.empty() ? 0 : static_cast<int32_t>(sum / std::ssize(players));
}

// Averages over units, not over players: one player with levels 10 and 10 and another with a
// single unit of level 1 give 21 / 3 = 7.
int32_t GetAverageLevel(std::span<const core::ZozizPlayer> players) {
  int64_t sum = 0;
  int64_t count = 0;
  for (const core::ZozizPlayer& player : players) {
    for (const core::PlayableUnit& unit : player.army().units()) sum += unit.level();
    count += player.army().units_size();
  }
  return count == 0 ? 0 : static_cast<int32_t>(sum / count);
}

}  // namespace BotGeneration

}  // namespace game
