// Plays a battle without a display. The script tools/battle starts it with the folder of the documents and the file of
// the plans before the options.
#include <fmt/format.h>

#include <chrono>
#include <stdexcept>
#include <string>
#include <utility>

#include "base/command_line.h"
#include "base/files.h"
#include "master_data/battle.h"
#include "master_data/yaml_reader.h"
#include "tools/battle_planner.h"
#include "tools/battle_report.h"

namespace game {
namespace {

constexpr const char* HELP = R"(Usage: tools/battle [OPTIONS]
Plays a battle by a written plan, and tells how it goes.

  --maps         lists the maps that have a plan
  --map NAME     plays on this one (the first)
  --seed NUMBER  another number gives another course (1)
  --save FILE    writes a record of the battle
  --replay FILE  plays a record again; goes with no other option
)";

struct Options {
  std::string Documents;
  std::string PlansFile;
  bool ListsMaps = false;
  std::string Map;
  int32_t Seed = 1;
  std::string SaveFile;
  std::string ReplayFile;
};

Options ReadOptions(CommandLine arguments) {
  Options options;
  options.Documents = arguments.Text();
  options.PlansFile = arguments.Text();
  int count = 0;
  for (; arguments.NextOption(); ++count) {
    if (arguments.Is("--maps")) {
      options.ListsMaps = true;
    } else if (arguments.Is("--map")) {
      options.Map = arguments.Text();
    } else if (arguments.Is("--seed")) {
      options.Seed = arguments.Number<int32_t>();
    } else if (arguments.Is("--save")) {
      options.SaveFile = arguments.Text();
    } else if (arguments.Is("--replay")) {
      options.ReplayFile = arguments.Text();
    } else {
      arguments.RefuseOption();
    }
  }
  if (!options.ReplayFile.empty() && count > 1) throw std::invalid_argument("--replay goes with no other option");
  return options;
}

const core::BattlePlan& FindPlan(const core::BattlePlans& plans, const std::string& map) {
  for (const core::BattlePlan& plan : plans.plans()) {
    if (map.empty() || plan.map() == map) return plan;
  }
  throw std::invalid_argument("There is no plan for the map " + map + "; see --maps");
}

/// Plays to the end, and prints the events and the speed of the simulation.
template <class Play>
void Report(RecordedMatch* battle, Play play) {
  const BattleReport report(battle->Match(), [](const std::string& line) { fmt::print("{}\n", line); });
  const auto start = std::chrono::steady_clock::now();
  play();
  const std::chrono::duration<double> elapsed = std::chrono::steady_clock::now() - start;
  const auto played = static_cast<double>(battle->Match()->CurrentTime());
  fmt::print("\n{} frames, {:.0f} times faster than real time\nhash {:016x}\n", battle->Match()->CurrentFrame() + 1,
             played / elapsed.count(), battle->Course());
}

void Run(CommandLine arguments) {
  const Options options = ReadOptions(std::move(arguments));
  core::BattlePlans plans;
  ReadYaml(options.PlansFile, &plans);
  if (options.ListsMaps) {
    for (const core::BattlePlan& plan : plans.plans()) fmt::print("{:<13}{}\n", plan.map(), plan.title());
    return;
  }

  const BattleData data(ReadGameData(options.Documents));
  if (!options.ReplayFile.empty()) {
    const core::BattleRecord record = ReadRecord(ReadFile(options.ReplayFile));
    RecordedMatch battle(data, record.battle().match());
    Report(&battle, [&] { Replay(record, &battle); });
    return;
  }
  const core::BattlePlan& plan = FindPlan(plans, options.Map);
  RecordedMatch battle(data, BeginRecord(plan, options.Seed));
  BattlePlanner planner(plan, battle.Match());
  fmt::print("{}\n\n", plan.title());
  Report(&battle, [&] { battle.Play([&] { return planner.NextInput(); }); });
  if (!options.SaveFile.empty()) WriteFile(options.SaveFile, WriteRecord(battle.Record()));
}

}  // namespace
}  // namespace game

int main(int argc, char** argv) { return game::RunProgram(argc, argv, game::HELP, game::Run); }
