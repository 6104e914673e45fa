// 50 particle systems with 100 particles each, all in view. Without a graphics processor a frame is only our own work:
// moving, emitting and building the meshes. With one, the driver's work comes on top.
#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include <optional>
#include <string>

#include "benchmarks/allocations.h"
#include "engine/app/app.h"
#include "engine/effects/gl_utils.h"
#include "engine/effects/immediate_drawing.h"
#include "engine/effects/particle_system.h"
#include "engine/graphics/camera.h"
#include "engine/scene/instantiate.h"
#include "engine/window/window.h"
#include "tests/project_folders.h"
#include "tests/temporary_folder.h"

namespace game {
namespace {

// Runs an app whose temporary folder holds a single effect. `Folder` is declared before `Client`
// because `MakeOptions` writes the effect while `Client` is being initialised. The camera is
// created in the constructor's body, when `Scope` already exists.
struct EffectsClient {
  EffectsClient(const std::string& effect, Gpu* processor) : Client(MakeOptions(effect, processor)) {
    const Ref<Camera> camera = SceneObject::Create("Camera")->AddComponent<Camera>();
    camera->SetFieldOfView(31);
    camera->GetTransform().SetPosition({0, 48, -57});
    camera->GetTransform().LookAt(Vector3(0));
  }

  AppOptions MakeOptions(const std::string& effect, Gpu* processor) const {
    Folder.Write("assets/effect.yaml", effect);
    AppOptions options;
    options.Device = DeviceOptions::InFolder(Folder.Path(), Folder.Path());
    // The effect refers to materials by path that are not in the temporary folder, so they have to
    // come from the built content.
    options.MoreAssets = {BuildFolder() / "content/assets"};
    options.Screen.Processor = processor;
    return options;
  }

  /// Times the action after it has run long enough for all lists to reach their size.
  template <class Action>
  void Measure(benchmark::State& state, const Action& action) {
    // For the particles, whose action is a frame of 1/60 s, this is 2 s of simulated time.
    for (int i = 0; i < 120; ++i) action();
    const int64_t before = CountAllocations();
    for (auto _ : state) action();
    // Read before the counter is stored, so that the counter's own allocations are not included.
    const auto allocations = static_cast<double>(CountAllocations() - before);
    state.counters["allocations"] = benchmark::Counter(allocations, benchmark::Counter::kAvgIterations);
  }

  TemporaryFolder Folder;
  App Client;
  App::Scope Scope{Client};
};

void PlayParticles(benchmark::State& state, const char* material, const char* figure, bool isDrawn) {
  // Declared before the client, so that the window is still there when the client is destroyed.
  // Without a window the client gets a null processor.
  std::optional<Window> window;
  if (isDrawn) window.emplace(WindowOptions{"Benchmark", {64, 64}, true});
  // The two empty pairs of braces take the material and the figure. Braces that belong to the YAML
  // have to be doubled, as around `form: Cone`, or the formatting would take them for arguments.
  EffectsClient client(fmt::format(R"(
ParticleSystem:
  material: effects/materials/{}.yaml
  drawnAs: {}
  looping: true
  rate: 100
  maxParticles: 101
  shape: {{form: Cone}}
  speed: [4, 8]
  size: [0.3, 0.6]
  spin: [-90, 90]
  gravity: 5
  drag: 1
  sizeOverLife: [[0, 0], [0.2, 1], [1, 0]]
  colorOverLife: ["#FFFFFF", "#FFD84A", "#F5901A00"])",
                                   material, figure),
                       window ? window->GetScreenOptions().Processor : nullptr);
  const Ref<SceneObject> effect = client.Client.GetAssets().Load<SceneObject>("effect");
  // Ten columns and five rows, 4 apart and centred on the origin, where the camera looks: x goes
  // from -18 to 18 and z from -8 to 8. Number 23 is at x = 3 * 4 - 18 = -6 and z = 2 * 4 - 8 = 0.
  for (int i = 0; i < 50; ++i) Instantiate(*effect, Vector3(i % 10 * 4 - 18, 0, i / 10 * 4 - 8), NO_ROTATION);
  client.Measure(state, [&] { client.Client.Frame(1.0 / 60); });
  // These are read once after the loop and not averaged over the iterations.
  state.counters["draws"] = static_cast<double>(Graphics::Current().Counted().DrawCalls);
  state.counters["triangles"] = static_cast<double>(Graphics::Current().Counted().Triangles);
}
BENCHMARK_CAPTURE(PlayParticles, sprites, "spark", "Billboard", false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(PlayParticles, balls, "solid", "Ball", false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(PlayParticles, spritesWithDriver, "spark", "Billboard", true)->Unit(benchmark::kMillisecond);

/// The range of a group that is being aimed: 1,500 vertices.
void DrawRangeBand(benchmark::State& state) {
  // The effect is an empty map and is not instantiated, as the app is needed here just as the
  // surroundings for the drawing.
  EffectsClient client("{}", nullptr);
  const Owned<Material> material = Material::Create("shaders/effect.shader");
  // Set once for all the draws, so its cost is not part of the result. The material has to live
  // until the measurement ends.
  ImmediateDrawing::Current().SetPass(*material);
  // The action runs no frame, so what is timed is the drawing call alone.
  client.Measure(state, [] { GLUtils::DrawArcBand(Vector3(0), WORLD_UP, WORLD_FORWARD, 9, 0, 360, 4, WHITE, 5, 20); });
}
BENCHMARK(DrawRangeBand)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace game
