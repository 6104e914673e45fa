// Measures how hard the sieges are and how fair the arenas, by letting bots play many matches. The same data and
// options give the same figures, with any number of threads.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "balance/bot_match.h"

namespace game {

struct TrialOptions {
  int32_t Matches = 100;  // for each figure
  int32_t Threads = 3;
  /// The difficulty of the bot that stands in for the player. At 0.6 it deploys about every 9 seconds.
  Fixed Skill = Fixed(0.6);
  /// The player's rating in an arena, unless the arena's lowest is higher.
  int32_t Rating = 0;
};

/// How a number of matches went for one contestant.
struct Tally {
  int32_t Matches = 0;
  int32_t Wins = 0;
  int32_t Draws = 0;  // also sieges in which the fortress held
  double Seconds = 0;

  void Add(const BotMatchResult& result, int32_t side);
  double WinRate() const { return static_cast<double>(Wins) / Matches; }
  /// Counts a draw as half a win, so that 0.5 is fair however many there are.
  double Score() const { return (Wins + Draws / 2.0) / Matches; }
};

struct SiegeTrial {
  std::vector<Tally> Levels;  // the starting army, with all its units at level 1, then at level 2 and so on
  Tally UpgradedArmy;         // the starting army, with all that the first wins of the earlier sieges have paid for
  Tally RandomArmy;           // random armies from the units won by then, upgraded likewise
  double Level = 0;           // the average in the upgraded army
};

/// The player comes with the rewards of the first sieges of `GetStoryOrder`, up to the position.
SiegeTrial TrySiege(const BattleData& data, const std::string& battleId, size_t position, const TrialOptions& options);

/// Two armies against each other, on either side in turn. The result is the first one's, whose player has the skill of
/// the options.
Tally TryDuel(const BattleData& data, const std::string& battleId, const core::PlayableArmy& first,
              const core::PlayableArmy& second, Fixed skillOfSecond, const TrialOptions& options);

struct ArenaTrial {
  /// Each house's whole army against those of the others, on both sides and at equal levels.
  std::map<core::House, Tally> Houses;
  Tally FirstSide;    // between random armies at equal levels
  Tally AgainstBots;  // a random army against the bots that a player of that rating gets
};

ArenaTrial TryArena(const BattleData& data, const core::Arena& arena, const std::string& battleId,
                    const TrialOptions& options);

}  // namespace game
