// Clip players on an army of models with eight bones, and animators on a screen that stands still.
#include <benchmark/benchmark.h>

#include <cstdint>
#include <vector>

#include "benchmarks/allocations.h"
#include "engine/animation/clip_player.h"
#include "engine/app/app.h"
#include "engine/scene/instantiate.h"
#include "tests/temporary_folder.h"

namespace game {
namespace {

// Writes small assets into a temporary folder, starts an app on them and fills its scene with
// copies of one object. MeasureFrames then runs frames of a sixtieth of a second and reports their
// time and their memory allocations. The benchmarks differ in the asset, the number of copies and
// what they do before a frame.
constexpr const char* ANIMATED_SOLDIER = R"(
ClipPlayer: {clip: walk.yaml, clips: [run.yaml]}
/root:
  /legA: {Transform: {position: [0.2, 0.6, 0]}}
  /legB: {Transform: {position: [-0.2, 0.6, 0]}}
  /body: {Transform: {position: [0, 0.7, 0]}, /head: , /armA: , /armB: , /extra: }
)";
// The tracks name the eight bones of the soldier, so a bone renamed there must be renamed here
// too.
constexpr const char* WALK_CLIP = R"(
AnimationClip:
  length: 0.8
  loop: true
  relative: true
  tracks:
    root: {position.y: [0, 0.1, 0, 0.1, 0], rotation.z: [-3, 3, -3]}
    body: {rotation.x: 5, rotation.y: [8, -8, 8]}
    head: {rotation.y: [-6, 6, -6]}
    armA: {rotation.x: [-25, 25, -25]}
    armB: {rotation.x: [25, -25, 25]}
    legA: {rotation.x: [35, -35, 35]}
    legB: {rotation.x: [-35, 35, -35]}
    extra: {rotation.x: [0, 10, 0, 10, 0]}
)";
constexpr const char* BUTTON_STATES = R"(
AnimatorController:
  states: {Normal: {tracks: {.: {scale: 1}}}, Pressed: {tracks: {.: {scale: 0.9}}}, Disabled: }
  transitions: [{to: Disabled, when: Disabled}, {to: Pressed, when: Pressed}, {to: Normal}]
)";

struct AnimatedClient {
  AnimatedClient(const char* asset, int count) {
    for (int i = 0; i < count; ++i) Instantiate(*Client.GetAssets().Load<SceneObject>(asset));
  }

  AppOptions MakeOptions() const {
    Folder.Write("assets/soldier.yaml", ANIMATED_SOLDIER);
    Folder.Write("assets/walk.yaml", WALK_CLIP);
    // Takes over the walk's tracks and changes only the length, from 0.8 to 0.5.
    Folder.Write("assets/run.yaml", "{use: walk.yaml, AnimationClip: {length: 0.5}}");
    Folder.Write("assets/button.yaml", "Animator: {controller: button_states.yaml}");
    Folder.Write("assets/button_states.yaml", BUTTON_STATES);
    AppOptions options;
    options.Device = DeviceOptions::InFolder(Folder.Path(), Folder.Path());
    return options;
  }

  /// Measures frames, after a few in which the clips find their targets.
  template <class Action>
  void MeasureFrames(benchmark::State& state, const Action& beforeFrame) {
    const auto runFrame = [&] {
      beforeFrame();
      Client.Frame(1.0 / 60);
    };
    for (int i = 0; i < 30; ++i) runFrame();
    // Counted after the warm-up, so that allocations of the first frames don't hide those of a
    // steady frame.
    const int64_t before = CountAllocations();
    for (auto _ : state) runFrame();
    // The flag divides by the iterations: 600 allocations in 200 frames are shown as 3.
    state.counters["allocations"] = {static_cast<double>(CountAllocations() - before),
                                     benchmark::Counter::kAvgIterations};
  }

  // The order matters: MakeOptions writes into the folder while the app is being made, and the
  // scope needs the app. They are destroyed in reverse.
  TemporaryFolder Folder;
  App Client{MakeOptions()};
  App::Scope Scope{Client};
};

void Walk400Models(benchmark::State& state) {
  // The temporary client lives until the end of this statement, and so through the whole
  // measurement.
  AnimatedClient("soldier", 400).MeasureFrames(state, [] {});
}
BENCHMARK(Walk400Models)->Unit(benchmark::kMicrosecond);

/// Each fade is turned round before it is over, so every model always mixes two clips.
void CrossFade400Models(benchmark::State& state) {
  AnimatedClient client("soldier", 400);
  const std::vector<Ref<ClipPlayer>> players = CurrentScene().FindComponents<ClipPlayer>();
  client.MeasureFrames(state, [&] {
    const int64_t frame = Time().FrameCount();
    // Turns every tenth frame, about 0.17 s: to "run" at frame 20, to "walk" at 30, to "run" again
    // at 40.
    if (frame % 10 != 0) return;
    for (const Ref<ClipPlayer>& player : players) player->CrossFade(frame % 20 == 0 ? "run" : "walk");
  });
}
BENCHMARK(CrossFade400Models)->Unit(benchmark::kMicrosecond);

void Hold100Animators(benchmark::State& state) {
  // Nothing presses or disables the buttons, so this is the cost of animators that have nothing to
  // change.
  AnimatedClient("button", 100).MeasureFrames(state, [] {});
}
BENCHMARK(Hold100Animators)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace game
