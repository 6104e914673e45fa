// One target search among 200 opponents and their walls, compared with a naive search that fully rates every candidate.
// In a battle, 400 units search every few frames.
#include <benchmark/benchmark.h>

#include "tests/simulation/navigation/skirmish.h"

namespace game {
namespace {

/// Calls `search` with the finders of one kind in turn.
template <class Search>
void ForEachSearch(benchmark::State& state, Search search) {
  const Skirmish skirmish(200, 3);
  const char* kind = Skirmish::KINDS[state.range()];
  std::vector<BaseTargetFinder*> finders;
  for (Entity* unit : skirmish.units) {
    if (GetOriginalEntityUID(unit) == kind) finders.push_back(unit->TryGetComponent<BaseTargetFinder>());
    if (!IsGrounded(unit)) SetPosition(unit, GetPosition(unit).X0Z());
  }
  size_t next = 0;
  for (auto _ : state) search(finders[next++ % finders.size()], skirmish.Physics);
  state.SetLabel(kind);
}

void FindTarget(benchmark::State& state) {
  ForEachSearch(state, [](BaseTargetFinder* finder, const PhysicsSystem&) { finder->Update(); });
}
void PlainFindTarget(benchmark::State& state) {
  ForEachSearch(state, [](BaseTargetFinder* finder, const PhysicsSystem& physics) {
    benchmark::DoNotOptimize(plain::FindTarget(*finder, physics));
  });
}
BENCHMARK(FindTarget)->DenseRange(0, 4);
BENCHMARK(PlainFindTarget)->DenseRange(0, 4);

}  // namespace
}  // namespace game
