// The timeline with 1000 actions. Like those of units, most are due when the frame begins, and the others at any time
// within it.
#include <benchmark/benchmark.h>

#include "simulation/match/recorder.h"
#include "simulation/math/rng.h"

namespace game {
namespace {

constexpr int32_t ACTIONS = 1000;

struct Battle {
  void Record(int32_t count, Fixed from) {
    for (int32_t i = 0; i < count; ++i) {
      const Fixed time = i % 4 == 0 ? from + random.Value() : from;
      recorder.Record(time, [this, time] { sum += time; });
    }
  }

  Recorder recorder{1};
  RNG random{1};
  Fixed sum;
};

/// One frame. The argument is the number of actions that are due; the rest are scheduled for later.
void UpdateTimeline(benchmark::State& state) {
  const auto due = static_cast<int32_t>(state.range(0));
  Battle battle;
  battle.Record(ACTIONS - due, Fixed::BigNumber);
  for (auto _ : state) {
    state.PauseTiming();
    battle.Record(due, battle.recorder.FrameEndTime());
    state.ResumeTiming();
    battle.recorder.Update();
  }
  benchmark::DoNotOptimize(battle.sum);
}
BENCHMARK(UpdateTimeline)->Arg(100)->Arg(ACTIONS);

void RecordThousandActions(benchmark::State& state) {
  Battle battle;
  for (auto _ : state) {
    battle.Record(ACTIONS, battle.recorder.FrameEndTime());
    state.PauseTiming();
    battle.recorder.Update();
    state.ResumeTiming();
  }
  benchmark::DoNotOptimize(battle.sum);
}
BENCHMARK(RecordThousandActions);

}  // namespace
}  // namespace game
