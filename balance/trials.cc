/*
 * Lets bots play batches of matches and adds up how they went. Each trial hands PlayAll a function
 * that sets up and plays the match with a given number; the matches are spread over threads, and
 * the results are tallied afterwards in the order of their numbers. Seeds are computed from match
 * numbers and each generator is local to one match, so threads share no random state. The seconds
 * are floating-point sums, which the fixed order keeps equal from run to run.
 */
#include "balance/trials.h"

#include <algorithm>
#include <array>
#include <functional>

#include "balance/career.h"
#include "balance/parallel.h"
#include "master_data/bot_settings.h"
#include "simulation/entities/entity_extensions.h"

namespace game {
namespace {

constexpr std::array ALL_HOUSES = {core::Rage, core::Will, core::Spirit, core::Entropy};

// The vector has its full size before the threads start, so each match writes to its own slot
// without a lock. The function runs on several threads at once and may only read what it captures.
std::vector<BotMatchResult> PlayAll(int32_t count, const TrialOptions& options,
                                    const std::function<BotMatchResult(int32_t)>& play) {
  std::vector<BotMatchResult> results(static_cast<size_t>(count));
  RunParallel(count, options.Threads, [&](int32_t i) { results[static_cast<size_t>(i)] = play(i); });
  return results;
}

Tally TallyFirstSide(const TrialOptions& options, const std::function<BotMatchResult(int32_t)>& play) {
  Tally tally;
  for (const BotMatchResult& result : PlayAll(options.Matches, options, play)) tally.Add(result, 0);
  return tally;
}

/// The match's generator gives related numbers for neighbouring seeds, so the seeds are spread out.
int32_t GetSeed(int32_t match) { return static_cast<int32_t>(static_cast<uint32_t>(match + 1) * 2654435761u >> 1); }

GeneratedBot StandIn(core::PlayableArmy army, const TrialOptions& options) {
  GeneratedBot bot{{}, options.Skill, true};
  *bot.Player.mutable_army() = std::move(army);
  return bot;
}

/// A random army from all units of the houses, with each unit at the level.
core::PlayableArmy DrawArmy(const BattleData& data, RNG& random, const std::vector<core::House>& houses,
                            int32_t level) {
  std::vector<std::string> ids;
  for (const Entity* unit : data.Blueprints()) {
    if (GetHouse(unit) != core::NoHouse) ids.push_back(unit->UID());
  }
  core::PlayableArmy army =
      ArmyGeneration::GenerateArmy(random, houses, ids, data.Blueprints(), data.Data().game.botsettings(), level, 0);
  for (core::PlayableUnit& unit : *army.mutable_units()) unit.set_level(level);
  return army;
}

std::map<core::House, Tally> TryHouses(const BattleData& data, const std::string& battleId, int32_t level,
                                       const TrialOptions& options) {
  std::vector<std::pair<core::House, core::House>> pairings;
  for (const core::House first : ALL_HOUSES) {
    for (const core::House second : ALL_HOUSES) {
      if (first != second) pairings.emplace_back(first, second);
    }
  }
  // Each house takes part in half of the matches, and every pairing is played equally often.
  const auto size = static_cast<int32_t>(pairings.size());
  // Rounds up to whole rounds of the 12 pairings. With 100 matches, (200 + 11) / 12 * 12 is 204,
  // so each pairing is played 17 times, and each house, which is in 6 of the 12, gets 102 matches.
  const int32_t count = (2 * options.Matches + size - 1) / size * size;
  const auto getPairing = [&](int32_t match) { return pairings[static_cast<size_t>(match % size)]; };
  const std::vector<BotMatchResult> results = PlayAll(count, options, [&](int32_t match) {
    // Match 0 has the seed 1327217880 and match 1 has 506952113. Both armies come from this one
    // generator, so the order of the two draws is part of the result.
    RNG random(GetSeed(match));
    const GeneratedBot first = StandIn(DrawArmy(data, random, {getPairing(match).first}, level), options);
    const GeneratedBot second = StandIn(DrawArmy(data, random, {getPairing(match).second}, level), options);
    return PlayBotMatch(data, battleId, GetSeed(match), {first, second});
  });
  std::map<core::House, Tally> houses;
  for (int32_t match = 0; match < count; ++match) {
    // Each result counts twice: a win for one house is a loss for the other, and a draw is added
    // to both.
    houses[getPairing(match).first].Add(results[static_cast<size_t>(match)], 0);
    houses[getPairing(match).second].Add(results[static_cast<size_t>(match)], 1);
  }
  return houses;
}

}  // namespace

void Tally::Add(const BotMatchResult& result, int32_t side) {
  ++Matches;
  Wins += result.Winner == side;
  Draws += result.Winner < 0;
  Seconds += result.Seconds;
}

// The position is the number of sieges already won and must not exceed the length of the story.
SiegeTrial TrySiege(const BattleData& data, const std::string& battleId, size_t position, const TrialOptions& options) {
  const std::vector<const core::CampaignZoziz*> story = GetStoryOrder(data.Data().campaigns);
  SiegeTrial trial;
  std::vector<core::PlayableArmy> upgraded, random;
  core::PlayableArmy starting = Career(data, 0).StartingArmy();
  for (int32_t match = 0; match < options.Matches; ++match) {
    Career career(data, match);
    for (size_t earlier = 0; earlier < position; ++earlier) career.Win(story[earlier]->firsttimerewards());
    upgraded.push_back(career.StartingArmy());
    random.push_back(career.RandomArmy());
    for (const core::PlayableUnit& unit : upgraded.back().units()) {
      // Averages over units and matches in one sum: with 100 matches, an army of 5 units at level
      // 3 adds 5 times 3 / 5 / 100, which is 0.03, and 100 such armies give 3.
      trial.Level += static_cast<double>(unit.level()) / upgraded.back().units_size() / options.Matches;
    }
  }
  // Match n uses army n, so there must be an army for each match. Every call repeats the same
  // seeds, which makes the figures comparable.
  const auto tally = [&](const std::vector<core::PlayableArmy>& armies) {
    return TallyFirstSide(options, [&](int32_t match) {
      const GeneratedBot player = StandIn(armies[static_cast<size_t>(match)], options);
      return PlayBotMatch(data, battleId, GetSeed(match), {player});
    });
  };
  // The first unit's highest level is used for the whole army, which therefore must not be empty.
  const int32_t maxLevel = GetMaxLevel(data.Blueprints().Get(starting.units(0).id()));
  for (int32_t level = 1; level <= maxLevel; ++level) {
    for (core::PlayableUnit& unit : *starting.mutable_units()) unit.set_level(level);
    trial.Levels.push_back(tally(std::vector(upgraded.size(), starting)));
  }
  trial.UpgradedArmy = tally(upgraded);
  trial.RandomArmy = tally(random);
  return trial;
}

Tally TryDuel(const BattleData& data, const std::string& battleId, const core::PlayableArmy& first,
              const core::PlayableArmy& second, Fixed skillOfSecond, const TrialOptions& options) {
  const std::vector<BotMatchResult> results = PlayAll(options.Matches, options, [&](int32_t match) {
    std::vector<GeneratedBot> players{StandIn(first, options), StandIn(second, options)};
    // Set before the swap, so that the skill moves along with the second army.
    players[1].Difficulty = skillOfSecond;
    if (match % 2 == 1) std::swap(players[0], players[1]);
    return PlayBotMatch(data, battleId, GetSeed(match), players);
  });
  Tally tally;
  // In odd matches the first army was swapped to side 1, so match 3 is counted for side 3 % 2 = 1.
  for (size_t match = 0; match < results.size(); ++match) tally.Add(results[match], match % 2);
  return tally;
}

ArenaTrial TryArena(const BattleData& data, const core::Arena& arena, const std::string& battleId,
                    const TrialOptions& options) {
  const core::BotEloTier& tier = GetBotEloTier(data.Data().game.botsettings(), arena.minimumplayerrating());
  const int32_t level = std::max(1, tier.minunitlevel());
  const auto drawPlayer = [&](RNG& random) {
    GeneratedBot player = StandIn(DrawArmy(data, random, {ALL_HOUSES.begin(), ALL_HOUSES.end()}, level), options);
    player.Player.set_playerelo(std::max(options.Rating, arena.minimumplayerrating()));
    return player;
  };
  ArenaTrial trial;
  trial.Houses = TryHouses(data, battleId, level, options);
  trial.FirstSide = TallyFirstSide(options, [&](int32_t match) {
    // Two matches in a row have the same armies on opposite sides, so that luck with the armies cancels out.
    RNG random(GetSeed(match / 2));
    // A braced list is evaluated from left to right, so matches 6 and 7, both drawn with
    // GetSeed(3), get the same two armies in the same order before the swap.
    std::vector<GeneratedBot> players{drawPlayer(random), drawPlayer(random)};
    if (match % 2 == 1) std::swap(players[0], players[1]);
    return PlayBotMatch(data, battleId, GetSeed(match), players);
  });
  trial.AgainstBots = TallyFirstSide(options, [&](int32_t match) {
    // The offset keeps the two uses of GetSeed apart: with 100 matches, match 0 draws its army
    // with GetSeed(100) and is played with GetSeed(0).
    RNG random(GetSeed(options.Matches + match));  // the opponent is drawn with the match's seed
    return PlayBotMatch(data, battleId, GetSeed(match), {drawPlayer(random)});
  });
  return trial;
}

}  // namespace game
