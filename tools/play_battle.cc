// Plays a battle without a display.
//   play_battle DOCUMENTS PLANS [OPTIONS]
#include <fmt/format.h>

#include <chrono>
#include <exception>
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

#include "base/files.h"
#include "base/text.h"
#include "master_data/battle.h"
#include "master_data/yaml_reader.h"
#include "tools/battle_planner.h"
#include "tools/battle_report.h"

namespace game {
namespace {

constexpr const char* HELP = R"(Plays a battle by a written plan, and tells how it goes.

  --map NAME     the map
  --seed NUMBER  another number gives another course
  --save FILE    writes a record of the battle
  --replay FILE  plays a record again; goes with no other option
  --help         shows this, with the maps
)";

struct Options {
  std::string Map;
  int32_t Seed = 1;
  std::string SaveFile;
  std::string ReplayFile;
  bool ShowHelp = false;
};

int32_t ReadNumber(const std::string& text) {
  const std::optional<int32_t> number = ParseNumber<int32_t>(text);
  if (!number) throw std::invalid_argument(text + " is no number");
  return *number;
}

Options ReadOptions(const std::vector<std::string>& arguments) {
  Options options;
  for (size_t i = 0; i < arguments.size(); ++i) {
    const std::string& name = arguments[i];
    const auto value = [&]() -> const std::string& {
      if (++i == arguments.size()) throw std::invalid_argument(name + " needs a value");
      return arguments[i];
    };
    if (name == "--help") {
      options.ShowHelp = true;
    } else if (name == "--map") {
      options.Map = value();
    } else if (name == "--seed") {
      options.Seed = ReadNumber(value());
    } else if (name == "--save") {
      options.SaveFile = value();
    } else if (name == "--replay") {
      options.ReplayFile = value();
    } else {
      throw std::invalid_argument("There is no option " + name + "; see --help");
    }
  }
  if (!options.ReplayFile.empty() && arguments.size() > 2) {
    throw std::invalid_argument("--replay goes with no other option");
  }
  return options;
}

const core::BattlePlan& FindPlan(const core::BattlePlans& plans, const std::string& map) {
  for (const core::BattlePlan& plan : plans.plans()) {
    if (map.empty() || plan.map() == map) return plan;
  }
  throw std::invalid_argument("There is no map " + map + "; see --help");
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

void Run(const std::string& documents, const std::string& plansFile, const Options& options) {
  core::BattlePlans plans;
  ReadYaml(plansFile, &plans);
  if (options.ShowHelp) {
    fmt::print("{}\nMaps:\n", HELP);
    for (const core::BattlePlan& plan : plans.plans()) fmt::print("  {:<13}{}\n", plan.map(), plan.title());
    return;
  }

  const BattleData data(ReadGameData(documents));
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

int main(int argc, char** argv) {
  try {
    const std::vector<std::string> arguments(argv + 1, argv + argc);
    if (arguments.size() < 2) throw std::invalid_argument("Usage: play_battle DOCUMENTS PLANS [OPTIONS]");
    game::Run(arguments[0], arguments[1], game::ReadOptions({arguments.begin() + 2, arguments.end()}));
    return 0;
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}\n", error.what());
    return 1;
  }
}
