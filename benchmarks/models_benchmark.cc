// The 3D world. With drawing skipped a frame is only our own work: clips, poses, culling and sorting. With drawing, the
// driver's work comes on top.
#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include <optional>
#include <string>

#include "base/files.h"
#include "benchmarks/allocations.h"
#include "engine/animation/clip_player.h"
#include "engine/app/app.h"
#include "engine/graphics/graphics.h"
#include "engine/models/model.h"
#include "engine/scene/instantiate.h"
#include "engine/window/window.h"
#include "tests/engine/sample/silent_unit.h"
#include "tests/project_folders.h"
#include "tests/temporary_folder.h"

namespace game {
namespace {

/// The sample's island, with a crowd in place of its armies.
void ShowCrowd(benchmark::State& state, const char* clip, bool isDrawn) {
  // Declared before the app, and so destroyed after it, because the app uses the window's
  // processor.
  std::optional<Window> window;
  if (isDrawn) window.emplace(WindowOptions{"Benchmark", {64, 64}, true});
  const TemporaryFolder folder;
  AppOptions options;
  options.Device = DeviceOptions::InFolder(folder.Path(), folder.Path());
  options.MoreAssets = {BuildFolder() / "content/assets", BuildFolder() / "tests/engine/sample/assets"};
  // Without a window there is no processor, and drawing is skipped.
  options.Screen.Processor = window ? window->GetScreenOptions().Processor : nullptr;
  SilentUnit::Register(options);
  App app(options);
  const App::Scope scope(app);

  const Ref<SceneObject> island = Instantiate(*app.GetAssets().Load<SceneObject>("island.yaml"));
  // Leaves the crowd as the only units, so that the argument alone decides how many there are.
  for (const char* army : {"BlueArmy", "RedArmy"}) island->FindChild(army)->DestroyImmediate();
  constexpr const char* KINDS[] = {"raider", "shieldman", "crossbowman", "monk", "ghoul", "wolf"};
  for (int i = 0; i < state.range(); ++i) {
    // The kinds take turns: unit 7 is 7 % 6 = 1, a shieldman. A crowd of 400 therefore mixes all
    // six models.
    const std::string name = fmt::format("models/units/{}.yaml", KINDS[i % std::ssize(KINDS)]);
    // Rows of 25, with 1.5 between neighbours. Unit 30 has column 5 and row 1, so it stands at
    // (-7, 0, -7) * 1.5 = (-10.5, 0, -10.5).
    const Vector3 place = Vector3(i % 25 - 12, 0, i / 25 - 8) * 1.5f;
    const Ref<ClipPlayer> player =
        Instantiate(*app.GetAssets().Load<SceneObject>(name), place, NO_ROTATION)->GetComponent<ClipPlayer>();
    // A null clip is the standing crowd, whose players are stopped.
    clip ? player->Play(clip) : player->Stop();
  }

  Graphics& graphics = Graphics::Current();
  const auto frame = [&] {
    app.Frame(1.0 / 60);
    if (isDrawn) graphics.ReadPixels(graphics.ScreenTarget());  // waits for the driver, and allocates once
  };
  // The first frames run before the count and the clock start, so that one-time work does not
  // distort the averages.
  for (int i = 0; i < 3; ++i) frame();
  const int64_t before = CountAllocations();
  for (auto _ : state) frame();
  const auto allocations = static_cast<double>(CountAllocations() - before);
  // Divided by the number of iterations, so this is the figure for one frame.
  state.counters["allocations"] = benchmark::Counter(allocations, benchmark::Counter::kAvgIterations);
  state.counters["draws"] = static_cast<double>(graphics.Counted().DrawCalls);
  state.counters["triangles"] = static_cast<double>(graphics.Counted().Triangles);
}
BENCHMARK_CAPTURE(ShowCrowd, Standing, nullptr, false)->Arg(400)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(ShowCrowd, Walking, "move", false)->Arg(400)->Unit(benchmark::kMicrosecond);
// An argument of 0 shows what the island costs by itself. CPU time is taken for the whole process,
// so that work on the driver's threads is included.
BENCHMARK_CAPTURE(ShowCrowd, WalkingAndDrawn, "move", true)
    ->Arg(0)
    ->Arg(60)
    ->Arg(400)
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime();

void BuildAllModels(benchmark::State& state) {
  const std::filesystem::path folder = SourceFolder() / "content/assets";
  size_t bytes = 0;
  for (auto _ : state) {
    // Starts again in each pass, so that the counter gives the size of one full build and does not
    // grow with the number of iterations.
    bytes = 0;
    // Listing the folder is part of the measured time. Files of other types are passed over.
    for (const std::filesystem::path& file : ListFiles(folder)) {
      if (file.extension() == ".model") bytes += Model::Build({folder, file.lexically_relative(folder)}).size();
    }
  }
  state.counters["bytes"] = static_cast<double>(bytes);
}
BENCHMARK(BuildAllModels)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace game
