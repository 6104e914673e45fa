// Frames of a list of 200 buttons that has the mouse over it. Nothing is drawn.
#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include <string>

#include "benchmarks/allocations.h"
#include "engine/app/app.h"
#include "engine/input/input.h"
#include "engine/scene/instantiate.h"
#include "tests/temporary_folder.h"

namespace game {
namespace {

// Writes a scrolling list as text, loads it into an app and times frames with the pointer on it.
// The function here makes the asset and the app's options, and PointerOverList instantiates the
// list and posts a touch event before each frame if the mouse is to drag. The folder has to exist
// before the options are made, and it outlives the app.
AppOptions MakeListOptions(const TemporaryFolder& folder) {
  std::string text = R"(
RectTransform: {}
Canvas: {}
GraphicRaycaster: {}
/List:
  RectTransform: {anchors: Fill}
  RectMask: {}
  ScrollView: {content: Items}
  /Items:
    RectTransform: {anchors: TopEdge, size: [0, 20000]}
)";
  for (int row = 0; row < 200; ++row) {
    // Row 3 lies at -300. The 200 rows of height 100 fill exactly the 20,000 that Items is high.
    text += fmt::format("    /Row{}:\n      RaycastArea: {{}}\n      Button: {{}}\n", row);
    text += fmt::format("      RectTransform: {{anchors: TopEdge, position: [0, {}], size: [0, 100]}}\n", -100 * row);
  }
  folder.Write("assets/list.yaml", text);
  AppOptions options;
  options.Device = DeviceOptions::InFolder(folder.Path(), folder.Path());
  return options;
}

/// With the argument 1, the mouse drags the list up and down.
void PointerOverList(benchmark::State& state) {
  const TemporaryFolder folder;
  App app(MakeListOptions(folder));
  const App::Scope scope(app);
  Instantiate(*app.GetAssets().Load<SceneObject>("list"));
  const bool drags = state.range(0) != 0;
  // Began presses the finger, so that the moves below drag. Moved just places the pointer over the
  // list.
  Input::Current().Post(TouchEvent{MOUSE_FINGER, drags ? TouchPhase::Began : TouchPhase::Moved, {100, 100}});
  const auto runFrame = [&] {
    // The height climbs from 200 to 249 and then jumps back, so the list keeps moving in both
    // directions.
    if (drags)
      Input::Current().Post(TouchEvent{MOUSE_FINGER, TouchPhase::Moved, {100, 200 + Time().FrameCount() % 50}});
    app.Frame(1.0 / 60);
  };
  // Runs in the list before anything is timed or counted, so that the allocations of the first
  // frames are left out.
  for (int i = 0; i < 100; ++i) runFrame();
  const int64_t before = CountAllocations();
  for (auto _ : state) runFrame();
  const auto allocations = static_cast<double>(CountAllocations() - before);
  // The total of the timed frames, not the number per frame.
  state.counters["allocations"] = allocations;
}
BENCHMARK(PointerOverList)->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace game
