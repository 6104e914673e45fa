// Component look-ups, which game logic does many times in every frame, and spawning copies of a blueprint.
#include <benchmark/benchmark.h>

#include "simulation/entities/blueprint_components.h"
#include "simulation/entities/entity_library.h"
#include "simulation/match/recordable.h"
#include "simulation/physics/transform_component.h"
#include "simulation/units/level_component.h"

namespace game {
namespace {

/// A library with one blueprint of twelve components; a transform is the last.
const EntityLibrary& Library() {
  // Built on the first call and shared from then on. The language guarantees that a static local
  // is initialised once even if the eight threads of Spawn arrive together.
  static const EntityLibrary library([] {
    core::EntityLibrary stored;
    core::Entity* soldier = stored.add_sentities();
    soldier->set_uid("soldier");
    core::LevelComponent level;
    level.set_slevel(3);
    // Eleven level components come before the transform, so a search from the front meets a level
    // at once and the transform at the very end.
    for (int i = 0; i < 11; ++i) AnyUtils::Set(soldier->add_scomponents(), level);
    core::TransformComponent transform;
    transform.mutable_sposition()->mutable_x()->set_rawvalue(1);
    AnyUtils::Set(soldier->add_scomponents(), transform);
    return stored;
  }());
  return library;
}

template <class T>
void Find(benchmark::State& state) {
  const auto soldier = Library().Get("soldier")->FlattenedCopy("0");
  for (auto _ : state) {
    // Lets the pointer escape, so that the compiler cannot assume the entity is unchanged and move
    // the look-up out of the loop.
    benchmark::DoNotOptimize(soldier.get());
    benchmark::DoNotOptimize(soldier->TryGetComponent<T>());
  }
}
BENCHMARK(Find<LevelComponent>)->Name("Find/first");
BENCHMARK(Find<TransformComponent>)->Name("Find/last");
BENCHMARK(Find<IRecordable>)->Name("Find/absent_interface");
BENCHMARK(Find<InstanceComponent>)->Name("Find/absent_class");

void FindAllAbsent(benchmark::State& state) {
  const auto soldier = Library().Get("soldier")->FlattenedCopy("0");
  for (auto _ : state) {
    int count = 0;
    // Counting uses each result, which keeps the loop from being optimised away.
    for (const IRecordable* each : soldier->GetComponents<IRecordable>()) count += each != nullptr;
    benchmark::DoNotOptimize(count);
  }
}
BENCHMARK(FindAllAbsent);

void Spawn(benchmark::State& state) {
  const Entity* soldier = Library().Get("soldier");
  for (auto _ : state) benchmark::DoNotOptimize(soldier->FlattenedCopy("0"));
}
// Wall-clock time shows whether threads that copy the same blueprint hold each other up.
BENCHMARK(Spawn)->Threads(1)->Threads(8)->UseRealTime();

}  // namespace
}  // namespace game
