// A displayed frame of a running battle, with all its graphics. Times are CPU time, so other programs hardly matter.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <optional>
#include <string>
#include <vector>

#include "benchmarks/content_client.h"
#include "client/app/watched_battle.h"
#include "client/battle/view/game_view.h"
#include "engine/graphics/graphics.h"
#include "engine/graphics/rendering.h"
#include "master_data/battle.h"
#include "master_data/game_data.h"
#include "simulation/entities/entity_extensions.h"

namespace game {

namespace {

/// Watches a battle.
class BenchmarkAudience : public ContentClient {
 public:
  using ContentClient::ContentClient;

  void Begin() {
    battle_.emplace(std::make_shared<BattleData>(ReadGameData(Content)),
                    WatchedBattleOptions{.Battle = "twin_gates", .HasBots = false});
    battle_->Scene().FindChild("Quality")->SetActive(false);
  }
  WatchedBattle& Battle() { return *battle_; }

  /// Replaces the fallen, so that two armies of that many units together keep fighting between the gates.
  void Reinforce(int64_t count) {
    constexpr const char* KINDS[] = {"raiders", "shieldmen", "crossbowmen", "monks", "ghouls", "leapers"};
    units_.resize(static_cast<size_t>(count));
    for (int i = 0; std::string & id : units_) {
      const GameViewItem* item = battle_->Game().View().GetViewItem(id);
      const int place = i / 2;
      const bool isOwn = i++ % 2 == 0;
      if (!id.empty() && !(item && item->TimeRemoved())) continue;
      const Fixed3 position(place % 15 * 2 - 14, 0, (4 + place / 15 % 6) * (isOwn ? -1 : 1));
      id = battle_->Spawn(KINDS[place % std::ssize(KINDS)], isOwn, position);
    }
  }

 private:
  std::optional<WatchedBattle> battle_;
  std::vector<std::string> units_;
};

/// Reports the milliseconds of each frame by one clock.
void MeasureBattleFrames(benchmark::State& state, BenchmarkAudience& audience, int framesPerSecond, clockid_t clock,
                         const std::string& overlay = "") {
  audience.Begin();
  if (!overlay.empty()) audience.Battle().Show(overlay);
  std::vector<double> times;
  double draws = 0, triangles = 0;
  const auto frame = [&](bool isMeasured) {
    audience.Reinforce(state.range(0));
    const double before = GetCpuMilliseconds(clock);
    audience.Frame(1.0 / framesPerSecond);
    if (isMeasured) times.push_back(GetCpuMilliseconds(clock) - before);
  };
  for (int i = 0; i < 2 * framesPerSecond; ++i) frame(false);
  const double start = GetCpuMilliseconds(CLOCK_MONOTONIC);
  for (auto _ : state) {
    frame(true);
    state.SetIterationTime(times.back() / 1e3);
    draws += static_cast<double>(Graphics::Current().Counted().DrawCalls);
    triangles += static_cast<double>(Graphics::Current().Counted().Triangles);
  }
  state.counters["wall_ms"] = {GetCpuMilliseconds(CLOCK_MONOTONIC) - start, benchmark::Counter::kAvgIterations};
  std::ranges::sort(times);
  state.counters["median_ms"] = times[times.size() / 2];
  state.counters["worst_ms"] = times.back();
  state.counters["draws"] = benchmark::Counter(draws, benchmark::Counter::kAvgIterations);
  state.counters["triangles"] = benchmark::Counter(triangles, benchmark::Counter::kAvgIterations);
}

/// The main thread. The aims are 1 ms and at most 200 draw calls with 100 units, and 4 ms with 400.
void DisplayedFrame(benchmark::State& state) {
  BenchmarkAudience audience(false);
  MeasureBattleFrames(state, audience, 60, CLOCK_THREAD_CPUTIME_ID);
}
BENCHMARK(DisplayedFrame)->Arg(100)->Arg(400)->Iterations(900)->UseManualTime()->Unit(benchmark::kMillisecond);

/// The same with all that testers can see of the simulation. That may add 2 ms with 100 units.
void VisualizedFrame(benchmark::State& state) {
  BenchmarkAudience audience(false);
  MeasureBattleFrames(state, audience, 60, CLOCK_THREAD_CPUTIME_ID, "developer/visualizers.yaml");
}
BENCHMARK(VisualizedFrame)->Arg(100)->Iterations(900)->UseManualTime()->Unit(benchmark::kMillisecond);

/// All threads together, with the driver's, at each step of the overall quality. -1 is the software renderer's profile,
/// for which the aim is 30 frames a second.
void DrawnFrame(benchmark::State& state) {
  BenchmarkAudience audience(true);
  ContentClient::SetQuality(static_cast<int>(state.range(1)));
  MeasureBattleFrames(state, audience, 30, CLOCK_PROCESS_CPUTIME_ID);
}
BENCHMARK(DrawnFrame)
    ->ArgsProduct({{60}, {-1, 0, 1, 2}})
    ->Iterations(150)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);

/// First the loading, which is to keep the main thread busy for less than 1 s with the GLIBC_TUNABLES of `play`. Then
/// the longest frame while one of each unit and power enters a drawn battle, and when the scenery changes. Drivers keep
/// compiled shaders on the disk, so switch that off to see all of it (MESA_SHADER_CACHE_DISABLE=true).
void FirstAppearances(benchmark::State& state) {
  BenchmarkAudience audience(true);
  const auto longestOf = [&](int frames) {
    double longest = 0;
    for (int i = 0; i < frames; ++i) {
      const double start = GetCpuMilliseconds(CLOCK_PROCESS_CPUTIME_ID);
      audience.Frame(1.0 / 16);
      longest = std::max(longest, GetCpuMilliseconds(CLOCK_PROCESS_CPUTIME_ID) - start);
    }
    return longest;
  };
  for (auto _ : state) {
    const double start = GetCpuMilliseconds(CLOCK_PROCESS_CPUTIME_ID);
    const double mainStart = GetCpuMilliseconds(CLOCK_THREAD_CPUTIME_ID);
    audience.Begin();
    longestOf(4);
    state.counters["load_main_ms"] = GetCpuMilliseconds(CLOCK_THREAD_CPUTIME_ID) - mainStart;
    state.counters["load_ms"] = GetCpuMilliseconds(CLOCK_PROCESS_CPUTIME_ID) - start;
    state.counters["quiet_ms"] = longestOf(4);

    double worst = 0;
    for (int count = 0; const Entity* blueprint : audience.Battle().Game().Entities()) {
      if (!GetPreviewGraphic(blueprint)) continue;
      const bool isOwn = ++count % 2 == 0;
      audience.Battle().Spawn(blueprint->UID(), isOwn, {count % 7 * 3 - 9, 0, isOwn ? -4 : 4});
      const double longest = longestOf(6);
      if (longest > worst) state.SetLabel(blueprint->UID());
      worst = std::max(worst, longest);
    }
    state.counters["worst_ms"] = worst;
    state.counters["busy_ms"] = longestOf(1);
    audience.Battle().Spawn("wall", true, {20, 0, 0});
    state.counters["scenery_ms"] = longestOf(4);
  }
}
BENCHMARK(FirstAppearances)->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace

}  // namespace game
