// One flock update of a crowd as dense as in a siege, compared with a naive loop over all pairs.
#include <benchmark/benchmark.h>

#include "tests/simulation/navigation/plain_crowd.h"

namespace game {
namespace {

/// The argument is the number of units.
template <bool isPlain>
void CrowdStep(benchmark::State& state) {
  const auto count = static_cast<int32_t>(state.range());
  Battle battle({CrowdMember()});
  const Crowd crowd = PlaceCrowd(&battle, count, {}, Fixed::Sqrt(count) * 3 / 4);
  std::vector<Fixed3> positions;
  for (const FlockMemberComponent* member : crowd) positions.push_back(GetPosition(member->Owner()));
  for (auto _ : state) {
    if constexpr (isPlain) {
      plain::CrowdStep(&battle.Navigation, crowd);
    } else {
      battle.Flock.Update();
    }
    state.PauseTiming();
    for (size_t i = 0; i < crowd.size(); ++i) SetPosition(crowd[i]->Owner(), positions[i]);
    state.ResumeTiming();
  }
}
BENCHMARK(CrowdStep<false>)->Name("CrowdStep")->Arg(50)->Arg(200)->Arg(400);
BENCHMARK(CrowdStep<true>)->Name("PlainCrowdStep")->Arg(50)->Arg(200)->Arg(400);

}  // namespace
}  // namespace game
