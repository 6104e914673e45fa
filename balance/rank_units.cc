// Ranks the units of the game by how well they fight, and prints the table.
#include <fmt/format.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <optional>
#include <stdexcept>

#include "balance/checked_sources.h"
#include "balance/combat_simulator.h"
#include "base/command_line.h"
#include "simulation/entities/entity_extensions.h"

namespace game {
namespace {

constexpr const char* HELP = R"(Usage: rank_units SOURCES [OPTIONS]
Lets every unit of the game data in a folder of sources, such as content/, fight alone, and ranks them.
  --level NUMBER    of the units (1)
  --group NAME      the single tests of a group in place of the overview: survival, kill, speed or dps
  --sort NUMBER     by this column, counted from 1 (the last)
  --scores          scores from 0 for the worst unit to 1 for the best, in place of what was measured
  --threads NUMBER  (3)

The total is the average of the scores for survival, kill and speed. The damage tests don't count.
)";

// The widths pad but don't cut, so a longer name or value pushes the rest of its row to the right.
constexpr int NAME_WIDTH = 20;
constexpr int COLUMN_WIDTH = 22;

struct Options {
  std::string Sources;
  int32_t Level = 1;
  std::string Group;
  // Counted from 0 here, but from 1 on the command line. Without a value, PrintTable sorts by the
  // last column.
  std::optional<size_t> SortedColumn;
  bool Scores = false;
  int32_t Threads = 3;
};

Options ReadOptions(CommandLine arguments) {
  Options options;
  options.Sources = arguments.Text();
  while (arguments.NextOption()) {
    if (arguments.Is("--scores")) {
      options.Scores = true;
    } else if (arguments.Is("--level")) {
      options.Level = arguments.Number(1, 1000);
    } else if (arguments.Is("--group")) {
      options.Group = arguments.Text();
    } else if (arguments.Is("--sort")) {
      options.SortedColumn = arguments.Number<size_t>(1, 99) - 1;
    } else if (arguments.Is("--threads")) {
      options.Threads = arguments.Number(1, 256);
    } else {
      arguments.RefuseOption();
    }
  }
  return options;
}

// Gives one result for each column of the table. The name of a group has to match exactly, and an
// unknown one throws before anything is printed.
std::vector<CombatTestResult> ChooseColumns(const CombatSimulator& simulator, const std::string& group) {
  if (group.empty()) return simulator.Overview();
  const auto found = std::ranges::find(simulator.Groups(), group, &CombatTestGroup::Name);
  if (found == simulator.Groups().end()) throw std::invalid_argument(fmt::format("There is no group '{}'", group));
  return found->Results();
}

/// Green for the best unit and red for the worst, in a terminal.
std::string Paint(Fixed score, const std::string& text) {
  // In a file or a pipe, the escape codes would only be noise between the values.
  if (isatty(STDOUT_FILENO) == 0) return text;
  if (Fixed::Aprox(score, 1)) return "\033[32m" + text + "\033[0m";
  if (Fixed::Aprox(score, 0)) return "\033[31m" + text + "\033[0m";
  return text;
}

void PrintTable(const CombatSimulator& simulator, const Options& options) {
  const std::vector<CombatTestResult> columns = ChooseColumns(simulator, options.Group);
  fmt::print("{:<{}}", "Test name:", NAME_WIDTH);
  for (const CombatTestResult& column : columns) fmt::print("{:>{}}", column.TestName, COLUMN_WIDTH);
  fmt::print("\n{:<{}}", "Test description:", NAME_WIDTH);
  for (const CombatTestResult& column : columns) fmt::print("{:>{}}", column.TestDescription, COLUMN_WIDTH);
  fmt::print("\n\n");
  // Relies on at least one column, since size() is unsigned and can't go below 0.
  const size_t last = columns.size() - 1;
  // Rank gives indices of units, which are valid for Units() and for the TestData of each column
  // alike. A column number past the end falls back to the last one: with 4 columns, --sort 9 sorts
  // by the fourth.
  for (const size_t unit : CombatSimulator::Rank(columns[std::min(last, options.SortedColumn.value_or(last))])) {
    const std::string name = GetDebugName(simulator.Units()[unit]);
    // Keeps what follows the last slash. Without a slash, rfind gives npos, and npos + 1 is 0, so
    // the whole name stays.
    fmt::print("{:<{}}", name.substr(name.rfind('/') + 1), NAME_WIDTH);
    for (const CombatTestResult& column : columns) {
      const CombatTestResult::Data& data = column.TestData[unit];
      const std::string value = options.Scores ? data.ScoreValue.ToString("0.00")
                                               : data.AbsoluteValue.ToString("0.0") + " " + column.DataUnit;
      // Pads before painting, because the invisible escape codes would otherwise count as
      // characters of the column. The colour depends on the score even when the measured value is
      // shown.
      fmt::print("{}", Paint(data.ScoreValue, fmt::format("{:>{}}", value, COLUMN_WIDTH)));
    }
    fmt::print("\n");
  }
}

void Run(CommandLine arguments) {
  const Options options = ReadOptions(std::move(arguments));
  const BattleData data(ReadCheckedSources(options.Sources));
  // The temporary simulator lives until PrintTable has returned, and data until the end of Run, so
  // both outlast the printing.
  PrintTable(CombatSimulator(data, options.Level, options.Threads), options);
}

}  // namespace
}  // namespace game

int main(int argc, char** argv) { return game::RunProgram(argc, argv, game::HELP, game::Run); }
