// Generates the bots that fill the empty seats of a siege. The server generates them again to validate a record, so
// the order of the random draws is behaviour. The functions throw if the settings can't give a complete army.
#pragma once

#include <span>
#include <string>
#include <vector>

#include "schemas/configuration.pb.h"
#include "schemas/players.pb.h"
#include "simulation/entities/entity_set.h"
#include "simulation/math/rng.h"

namespace game {

/// A bot, and how well it plays.
struct GeneratedBot {
  core::ZozizPlayer Player;
  Fixed Difficulty;
  bool UsePowers = false;
};

/// The wait between two units of a bot, in seconds of match time, is from this to half as long again.
Fixed GetDeployInterval(Fixed difficulty);

namespace BotGeneration {

/// The bots that bring the players who joined up to `playerCount`. They have no names yet. Only in a ranked match does
/// the players' rating choose their tier. Elsewhere they have the first one.
std::vector<GeneratedBot> GenerateBots(int32_t matchId, int32_t playerCount, const IReadOnlyEntitySet& entityLibrary,
                                       std::span<const core::ZozizPlayer> joined, core::BotSettings settings,
                                       bool isRanked);

/// A bot about as strong as the other players.
GeneratedBot GenerateBot(RNG& random, const IReadOnlyEntitySet& entityLibrary,
                         std::span<const core::ZozizPlayer> otherPlayers, const core::BotSettings& settings,
                         const std::string& botName);
GeneratedBot GenerateBot(RNG& random, const IReadOnlyEntitySet& entityLibrary, int32_t controlElo,
                         int32_t controlUnitLevel, const core::BotSettings& settings, const std::string& botName);

// Both round towards zero, and give 0 if there is nothing to average.
int32_t GetAverageElo(std::span<const core::ZozizPlayer> players);
int32_t GetAverageLevel(std::span<const core::ZozizPlayer> players);

}  // namespace BotGeneration

namespace ArmyGeneration {

enum class UnitType : int32_t { Hero = 0, Construct = 1, Squad = 2, ZozizEngine = 3 };

inline constexpr int UNITS_OF_EACH_TYPE = 2;

UnitType GetUnitType(const Entity* entity);
/// Whether a bot may have the unit in its army.
bool CanPick(const Entity* entity);

/// Heroes, squads, constructs and siege engines, from one or two houses that don't oppose each other.
core::PlayableArmy GenerateArmy(RNG& random, const std::vector<core::House>& allowedHouses,
                                std::vector<std::string> allowedUnitIDs, const IReadOnlyEntitySet& entityLookup,
                                const core::BotSettings& settings, int32_t baseLevel, Fixed chanceForLevelBoost);

}  // namespace ArmyGeneration

}  // namespace game
