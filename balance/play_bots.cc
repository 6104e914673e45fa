// Lets bots play all sieges and arenas many times, and prints how they did.
#include <fmt/format.h>

#include <cstdio>
#include <future>

#include "balance/career.h"
#include "balance/checked_sources.h"
#include "balance/played_career.h"
#include "balance/trials.h"
#include "base/command_line.h"

namespace game {
namespace {

// The defaults in parentheses are typed by hand, so a change of one in Options or TrialOptions has
// to be repeated here.
constexpr const char* HELP = R"(Usage: play_bots SOURCES [OPTIONS]
Lets bots play the battles in a folder of sources, such as content/, and prints how many percent they won.
  --only TEXT       only the battles whose id contains the text
  --matches NUMBER  for each figure (100, which is exact to about 10 points; 400 to about 5)
  --skill NUMBER    of the bot that stands in for the player, from 0 to 1 (0.6)
  --rating NUMBER   of that player in the arenas, if it is above the arena's lowest (0)
  --threads NUMBER  (3)
  --careers DAYS    play two whole careers instead, without and with purchases of hard currency
  --seed NUMBER     of the careers (1)

Sieges:  level 1   the starting army with all its units at that level
         upgraded  the same with all that the first wins of earlier sieges have paid for; then its level, and the seconds
         random    random armies from the units won by then, upgraded likewise
Arenas:  a house   its whole army against the other houses at equal levels; a draw counts half
         south     the first side, between random armies; then the draws, and the seconds
         bots      a random army against the bots that a player of that rating gets
Careers: lost      the most defeats in one siege of the story before its first win
         army      the average level of the army, and then of all units
         spare     copies that no upgrade will ever take; then the same for catalysts
         ranked    matches so far, how many percent of them were won, and the hours in all battles
         equal     how many percent the paying player's army wins against the other one in the first arena
         better    the same if the other player's skill is higher by 0.2
)";

// CareerDays stays 0 without --careers, and Run takes that as the wish for sieges and arenas. The
// option itself accepts 1 or more.
struct Options {
  std::string Sources;
  std::string Only;
  TrialOptions Trial;
  int32_t CareerDays = 0;
  uint32_t Seed = 1;
};

Options ReadOptions(CommandLine arguments) {
  Options options;
  options.Sources = arguments.Text();
  while (arguments.NextOption()) {
    if (arguments.Is("--only")) {
      options.Only = arguments.Text();
    } else if (arguments.Is("--matches")) {
      options.Trial.Matches = arguments.Number(1, 100000);
    } else if (arguments.Is("--skill")) {
      options.Trial.Skill = Fixed(arguments.Number(0.0, 1.0));
    } else if (arguments.Is("--rating")) {
      options.Trial.Rating = arguments.Number(0, 100000);
    } else if (arguments.Is("--threads")) {
      options.Trial.Threads = arguments.Number(1, 256);
    } else if (arguments.Is("--careers")) {
      options.CareerDays = arguments.Number(1, 1000);
    } else if (arguments.Is("--seed")) {
      options.Seed = arguments.Number(0u, 1000000u);
    } else {
      arguments.RefuseOption();
    }
  }
  return options;
}

void PrintSiege(const BattleData& data, const Options& options, const std::string& id, size_t position) {
  // Without --only, the text is empty, and find returns 0 for it in each id, so nothing is
  // skipped.
  if (id.find(options.Only) == std::string::npos) return;
  const SiegeTrial trial = TrySiege(data, id, position, options.Trial);
  fmt::print("{:<20}", id);
  // The header has five titles for these levels and nine columns in all, each nine characters
  // wide. Another number of levels in the trial would shift the rest of the row.
  for (const Tally& level : trial.Levels) fmt::print("{:9.0f}", 100 * level.WinRate());
  fmt::print("{:9.0f}{:9.1f}{:9.0f}{:9.0f}\n", 100 * trial.UpgradedArmy.WinRate(), trial.Level,
             trial.UpgradedArmy.Seconds / trial.UpgradedArmy.Matches, 100 * trial.RandomArmy.WinRate());
  // A trial can take long, and stdout is usually fully buffered when it goes to a file or a pipe.
  // The flush shows each row as soon as it is done.
  std::fflush(stdout);
}

void PrintSieges(const BattleData& data, const Options& options) {
  fmt::print("{:<20}", "siege");
  for (const char* title :
       {"level 1", "level 2", "level 3", "level 4", "level 5", "upgraded", "level", "seconds", "random"}) {
    fmt::print("{:>9}", title);
  }
  fmt::print("\n");
  // The index in this order is the position that TrySiege gets, so the list has to stay unfiltered
  // here. PrintSiege applies --only later, and a skipped siege still counts for the positions
  // behind it.
  const std::vector<const core::CampaignZoziz*> story = GetStoryOrder(data.Data().campaigns);
  for (size_t position = 0; position < story.size(); ++position) {
    PrintSiege(data, options, story[position]->gamedata().uid(), position);
  }
  for (const core::PveEvent& event : data.Data().campaigns.pveevents()) {
    for (int32_t difficulty = 0; difficulty < event.difficulties_size(); ++difficulty) {
      // The sieges of an event aren't part of the story order, so all steps of one difficulty
      // share one position.
      const size_t position = GetPositionOfEvents(data.Data().campaigns, difficulty);
      for (const core::CampaignZoziz& step : event.difficulties(difficulty).sieges()) {
        PrintSiege(data, options, step.gamedata().uid(), position);
      }
    }
  }
}

void PrintArenas(const BattleData& data, const Options& options) {
  // The four house titles are fixed, while the rows follow the order of trial.Houses, so both
  // orders have to agree.
  fmt::print("\n{:<20}{:>9}{:>9}{:>9}{:>9}{:>9}{:>9}{:>9}{:>9}\n", "arena", "Rage", "Will", "Spirit", "Entropy",
             "south", "draws", "seconds", "bots");
  for (const core::Arena& arena : data.Data().campaigns.pvparenas()) {
    for (const core::ZozizData& battle : arena.sieges()) {
      if (battle.uid().find(options.Only) == std::string::npos) continue;
      const ArenaTrial trial = TryArena(data, arena, battle.uid(), options.Trial);
      fmt::print("{:<20}", battle.uid());
      // A draw is half a win here: 40 wins and 20 draws in 100 matches print as 50.
      for (const auto& [house, tally] : trial.Houses) fmt::print("{:9.0f}", 100 * tally.Score());
      const Tally& south = trial.FirstSide;
      fmt::print("{:9.0f}{:9.0f}{:9.0f}{:9.0f}\n", 100 * south.Score(), 100.0 * south.Draws / south.Matches,
                 south.Seconds / south.Matches, 100 * trial.AgainstBots.Score());
      std::fflush(stdout);
    }
  }
}

void PrintCareer(const std::vector<CareerDay>& days) {
  for (const char* title : {"day", "sieges", "lost", "units", "army", "level", "gold", "gems", "keys", "copies",
                            "spare", "catal.", "spare", "rating", "ranked", "won", "hours"}) {
    fmt::print("{:>7}", title);
  }
  fmt::print("\n");
  int number = 0;
  for (const CareerDay& day : days) {
    // The values have to follow the order of the 17 titles above. Ranked matches and wins are
    // totals since the first day, so 6 wins in 8 matches so far print as 75. Before the first
    // ranked match there is nothing to divide by, and the column shows 0.
    fmt::print("{:7}{:7}{:7}{:7}{:7.1f}{:7.1f}{:7}{:7}{:7}{:7}{:7}{:7}{:7}{:7}{:7}{:7.0f}{:7.1f}\n", ++number,
               day.Sieges, day.Defeats, day.Units, day.ArmyLevel, day.Level, day.Owned.Gold, day.Owned.Gems, day.Keys,
               day.Copies, day.SpareCopies, day.Catalysts, day.SpareCatalysts, day.Rating, day.RankedMatches,
               day.RankedMatches ? 100.0 * day.RankedWins / day.RankedMatches : 0, day.Hours);
  }
}

/// How much the paying player's army is worth in ranked matches.
void PrintDuels(const BattleData& data, const std::vector<CareerDay>& free, const std::vector<CareerDay>& paying,
                const Options& options) {
  fmt::print("\n{:>7}{:>7}{:>7}\n", "day", "equal", "better");
  constexpr size_t INTERVAL = 5;
  // Starts at index 4, which is day 5, and goes on with days 10, 15 and so forth. A career of 12
  // days gives two rows, and one of fewer than 5 days only the header. Both lists need the same
  // length, which holds because both careers ran with the same number of days.
  for (size_t day = INTERVAL - 1; day < free.size(); day += INTERVAL) {
    const core::Arena& arena = data.Data().campaigns.pvparenas(0);
    fmt::print("{:7}", day + 1);
    // The lead goes to the player without purchases: with a skill of 0.6, the second column pits
    // 0.6 against 0.8.
    for (const Fixed lead : {Fixed(0), Fixed(0.2)}) {
      const Tally duel = TryDuel(data, arena.sieges(0).uid(), paying[day].Army, free[day].Army,
                                 options.Trial.Skill + lead, options.Trial);
      fmt::print("{:7.0f}", 100 * duel.Score());
    }
    fmt::print("\n");
  }
}

void PrintCareers(const GameData& data, const Options& options) {
  CareerOptions career{.Days = options.CareerDays, .Seed = options.Seed, .Skill = options.Trial.Skill};
  std::future<std::vector<CareerDay>> free = std::async(std::launch::async, PlayCareer, data, career);
  // std::async has copied career and data for the first thread before it returned, so this changes
  // the second career only. Both share the seed and the other options, and differ in Pays alone.
  career.Pays = true;
  std::future<std::vector<CareerDay>> paying = std::async(std::launch::async, PlayCareer, data, career);
  // An exception from either thread comes out of get() here, before anything is printed.
  const std::vector<CareerDay> freeDays = free.get();
  const std::vector<CareerDay> payingDays = paying.get();
  fmt::print("Without purchases\n");
  PrintCareer(freeDays);
  fmt::print("\nWith purchases\n");
  PrintCareer(payingDays);
  PrintDuels(BattleData(data), freeDays, payingDays, options);
}

void Run(CommandLine arguments) {
  const Options options = ReadOptions(std::move(arguments));
  GameData sources = ReadCheckedSources(options.Sources);
  // The careers need the sources themselves, because each one builds a server from its own copy.
  // After this line they can be given away to BattleData.
  if (options.CareerDays > 0) return PrintCareers(sources, options);
  const BattleData data(std::move(sources));
  PrintSieges(data, options);
  PrintArenas(data, options);
}

}  // namespace
}  // namespace game

int main(int argc, char** argv) { return game::RunProgram(argc, argv, game::HELP, game::Run); }
