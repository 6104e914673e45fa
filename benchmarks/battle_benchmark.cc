// The cost of a whole battle, up to the largest crowd that a phone has to handle.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include <algorithm>
#include <chrono>

#include "benchmarks/allocations.h"
#include "benchmarks/endless_battle.h"
#include "master_data/game_data.h"
#include "tests/project_folders.h"

namespace game {
namespace {

/// Reports the speed relative to real time, the time per frame, the allocations per frame in which nothing spawns, and
/// the total memory growth. Each frame's time is the minimum over all runs. Of a hundred frames, one takes longer than
/// `slow_to_median` times the median, not counting those in which the battle begins.
void BattleOf(benchmark::State& state) {
  constexpr int32_t FRAMES = 3 * 60 * 16;
  constexpr int32_t FIRST_FRAMES = 50;
  const GameData data = ReadGameDataSources(SourceFolder() / "content");
  const EntityLibrary blueprints(data.entities);
  std::vector<double> seconds(FRAMES, 1e9);
  int64_t allocations = 0;
  int64_t quietFrames = 0;
  size_t memory = 0;
  for (auto _ : state) {
    const size_t memoryBefore = mallinfo2().uordblks;
    EndlessBattle battle(blueprints, data.game, static_cast<int32_t>(state.range(0)));
    for (double& least : seconds) {
      const int64_t spawnsBefore = battle.SpawnCount();
      battle.Reinforce();
      const int64_t allocationsBefore = CountAllocations();
      const auto start = std::chrono::steady_clock::now();
      battle.Match()->SimulateFrame();
      const std::chrono::duration<double> elapsed = std::chrono::steady_clock::now() - start;
      least = std::min(least, elapsed.count());
      if (battle.SpawnCount() > spawnsBefore) continue;
      ++quietFrames;
      allocations += CountAllocations() - allocationsBefore;
    }
    memory = mallinfo2().uordblks - memoryBefore;
  }
  double total = 0;
  for (const double frame : seconds) total += frame;
  state.counters["times_real_time"] = FRAMES / 16.0 / total;
  state.counters["worst_us"] = std::ranges::max(seconds) * 1e6;
  seconds.erase(seconds.begin(), seconds.begin() + FIRST_FRAMES);
  std::ranges::sort(seconds);
  const double median = seconds[seconds.size() / 2];
  state.counters["median_us"] = median * 1e6;
  state.counters["slow_to_median"] = seconds[seconds.size() * 99 / 100] / median;
  state.counters["allocations"] =
      static_cast<double>(allocations) / static_cast<double>(std::max<int64_t>(1, quietFrames));
  state.counters["quiet_frames"] = static_cast<double>(quietFrames);
  state.counters["megabytes"] = static_cast<double>(memory) / 1e6;
}
BENCHMARK(BattleOf)->Arg(25)->Arg(100)->Arg(400)->Iterations(5)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace game
