#include <benchmark/benchmark.h>

#include "balance/combat_simulator.h"
#include "tests/project_folders.h"

namespace game {
namespace {

/// All combat tests with all units. A designer waits for it after each change, so it may take 1 s.
void CombatTable(benchmark::State& state) {
  const BattleData data(ReadGameDataSources(SourceFolder() / "content"));
  for (auto _ : state) benchmark::DoNotOptimize(CombatSimulator(data, 1, 3));
}
BENCHMARK(CombatTable)->UseRealTime()->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace game
