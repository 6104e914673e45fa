// Sound: a frame with many sounds playing, and building the menu's music.
#include <benchmark/benchmark.h>

#include <utility>

#include "benchmarks/allocations.h"
#include "engine/app/app.h"
#include "engine/audio/audio_listener.h"
#include "engine/audio/audio_source.h"
#include "engine/audio/synthesis/synthesizer.h"
#include "tests/project_folders.h"
#include "tests/temporary_folder.h"

namespace game {
namespace {

/// With a buffer, the time includes OpenAL's mixing, which a real device does on a thread of its own.
void FrameWith100Sounds(benchmark::State& state, AudioTarget target) {
  // Declared before the app, so that the folder outlives it.
  const TemporaryFolder folder;
  AppOptions options;
  options.Device = DeviceOptions::InFolder(folder.Path(), BuildFolder() / "content");
  options.Audio = target;
  App app(std::move(options));
  const App::Scope scope(app);
  SceneObject::Create("Camera")->AddComponent<AudioListener>();
  for (int i = 0; i < 100; ++i) {
    const Ref<AudioSource> source = SceneObject::Create("Unit")->AddComponent<AudioSource>();
    // Puts the sources in a row, with x from -50 to 49, so that no two are in the same place.
    source->GetTransform().SetPosition({i - 50, 0, 74});
    source->SetClip(app.GetAssets().Load<AudioClip>("sounds/ui/reward.sound"));
    source->SetSpatialBlend(0.7f);
    // Without this the sounds would end during the measurement, and later frames would have less
    // to do.
    source->SetLoops(true);
    source->Play();
  }
  // Leaves the work of the first frame out of both the time and the count, without moving the
  // game's time on.
  app.Frame(0);
  const int64_t allocations = CountAllocations();
  for (auto _ : state) app.Frame(1.0 / 60);
  // Only allocations of this thread are counted, as a mean for each frame.
  state.counters["allocations"] = {static_cast<double>(CountAllocations() - allocations),
                                   benchmark::Counter::kAvgIterations};
}
BENCHMARK_CAPTURE(FrameWith100Sounds, None, AudioTarget::None)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(FrameWith100Sounds, Buffer, AudioTarget::Buffer)->Unit(benchmark::kMicrosecond);

void BuildMenuMusic(benchmark::State& state) {
  for (auto _ : state) {
    // Builds from the source assets anew in each iteration. DoNotOptimize keeps the compiler from
    // dropping the unused result.
    benchmark::DoNotOptimize(BuildSound({SourceFolder() / "content/assets", "sounds/music/menu.sound"}));
  }
}
BENCHMARK(BuildMenuMusic)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace game
