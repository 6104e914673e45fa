// Lets bots play all sieges and arenas many times, and prints how they did.
#include <fmt/format.h>

#include <cstdio>
#include <stdexcept>

#include "balance/career.h"
#include "balance/checked_sources.h"
#include "balance/trials.h"
#include "base/text.h"

namespace game {
namespace {

constexpr const char* HELP = R"(Usage: play_bots SOURCES [OPTIONS]
Lets bots play the battles in a folder of sources, such as content/, and prints how many percent they won.
  --only TEXT       only the battles whose id contains the text
  --matches NUMBER  for each figure (100, which is exact to about 10 points; 400 to about 5)
  --skill NUMBER    of the bot that stands in for the player, from 0 to 1 (0.6)
  --threads NUMBER  (3)

Sieges:  new       the starting army without upgrades
         upgraded  the same with all that the first wins of earlier sieges have paid for; then its level, and the seconds
         random    random armies from the units won by then, upgraded likewise
Arenas:  a house   its whole army against the other houses at equal levels; a draw counts half
         south     the first side, between random armies; then the draws, and the seconds
         bots      a random army against the bots of the arena's lowest rating
)";

struct Options {
  std::string Sources;
  std::string Only;
  TrialOptions Trial;
};

template <class Number>
Number ReadNumber(const std::string& text, Number min, Number max) {
  const std::optional<Number> number = ParseNumber<Number>(text);
  if (number && *number >= min && *number <= max) return *number;
  throw std::invalid_argument(fmt::format("{} is no number from {} to {}", text, min, max));
}

Options ReadOptions(const std::vector<std::string>& arguments) {
  if (arguments.size() % 2 == 0 || arguments[0].starts_with("--")) throw std::invalid_argument(HELP);
  Options options;
  options.Sources = arguments[0];
  for (size_t i = 1; i < arguments.size(); i += 2) {
    const std::string& name = arguments[i];
    const std::string& value = arguments[i + 1];
    if (name == "--only") {
      options.Only = value;
    } else if (name == "--matches") {
      options.Trial.Matches = ReadNumber(value, 1, 100000);
    } else if (name == "--skill") {
      options.Trial.Skill = Fixed(ReadNumber(value, 0.0, 1.0));
    } else if (name == "--threads") {
      options.Trial.Threads = ReadNumber(value, 1, 256);
    } else {
      throw std::invalid_argument(HELP);
    }
  }
  return options;
}

void PrintSiege(const BattleData& data, const Options& options, const std::string& id, size_t position) {
  if (id.find(options.Only) == std::string::npos) return;
  const SiegeTrial trial = TrySiege(data, id, position, options.Trial);
  fmt::print("{:<20}{:9.0f}{:9.0f}{:9.1f}{:9.0f}{:9.0f}\n", id, 100 * trial.NewArmy.WinRate(),
             100 * trial.UpgradedArmy.WinRate(), trial.Level, trial.UpgradedArmy.Seconds / trial.UpgradedArmy.Matches,
             100 * trial.RandomArmy.WinRate());
  std::fflush(stdout);
}

void PrintSieges(const BattleData& data, const Options& options) {
  fmt::print("{:<20}{:>9}{:>9}{:>9}{:>9}{:>9}\n", "siege", "new", "upgraded", "level", "seconds", "random");
  const std::vector<const core::CampaignZoziz*> story = GetStoryOrder(data.Data().campaigns);
  for (size_t position = 0; position < story.size(); ++position) {
    PrintSiege(data, options, story[position]->gamedata().uid(), position);
  }
  for (const core::PveEvent& event : data.Data().campaigns.pveevents()) {
    for (int32_t difficulty = 0; difficulty < event.difficulties_size(); ++difficulty) {
      const size_t position = GetPositionOfEvents(data.Data().campaigns, difficulty);
      for (const core::CampaignZoziz& step : event.difficulties(difficulty).sieges()) {
        PrintSiege(data, options, step.gamedata().uid(), position);
      }
    }
  }
}

void PrintArenas(const BattleData& data, const Options& options) {
  fmt::print("\n{:<20}{:>9}{:>9}{:>9}{:>9}{:>9}{:>9}{:>9}{:>9}\n", "arena", "Rage", "Will", "Spirit", "Entropy",
             "south", "draws", "seconds", "bots");
  for (const core::Arena& arena : data.Data().campaigns.pvparenas()) {
    for (const core::ZozizData& battle : arena.sieges()) {
      if (battle.uid().find(options.Only) == std::string::npos) continue;
      const ArenaTrial trial = TryArena(data, arena, battle.uid(), options.Trial);
      fmt::print("{:<20}", battle.uid());
      for (const auto& [house, tally] : trial.Houses) fmt::print("{:9.0f}", 100 * tally.Score());
      const Tally& south = trial.FirstSide;
      fmt::print("{:9.0f}{:9.0f}{:9.0f}{:9.0f}\n", 100 * south.Score(), 100.0 * south.Draws / south.Matches,
                 south.Seconds / south.Matches, 100 * trial.AgainstBots.Score());
      std::fflush(stdout);
    }
  }
}

void Run(const Options& options) {
  const BattleData data(ReadCheckedSources(options.Sources));
  PrintSieges(data, options);
  PrintArenas(data, options);
}

}  // namespace
}  // namespace game

int main(int argc, char** argv) {
  try {
    game::Run(game::ReadOptions({argv + 1, argv + argc}));
    return 0;
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
  }
}
