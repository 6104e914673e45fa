// Frames of the kit's pooled list, which a finger flings from end to end and back. Nothing is drawn, but all is laid
// out and meshed.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <string>

#include "client/app/client_setup.h"
#include "client/toolkit/lists/pooled_scroll_rect.h"
#include "engine/app/app.h"
#include "engine/input/input.h"
#include "engine/scene/instantiate.h"
#include "engine/text/label.h"
#include "tests/project_folders.h"
#include "tests/temporary_folder.h"

namespace game {
namespace {

AppOptions MakePooledListOptions(const TemporaryFolder& folder) {
  folder.Write("assets/page.yaml",
               "RectTransform: {}\nCanvas: {}\nGraphicRaycaster: {}\n/List: {use: kit/pooled_list.yaml}");
  folder.Write("assets/row.yaml", R"(
use: kit/list_row.yaml
/Icon: {RectTransform: {}, LayoutElement: {preferred: 40}, Image: {sprite: ui/icons/helmet.svg}}
/Name: {use: kit/labels/player_name.yaml, LayoutElement: {preferred: [0, 40], flexible: [1, 0]}}
)");
  AppOptions options;
  options.Device = DeviceOptions::InFolder(folder.Path(), folder.Path());
  options.MoreAssets = {BuildFolder() / "content/assets"};
  SetUpClient(options);
  return options;
}

/// The argument is the number of rows. One iteration is a frame.
void FlingPooledList(benchmark::State& state) {
  const TemporaryFolder folder;
  App app(MakePooledListOptions(folder));
  const App::Scope scope(app);
  const auto list =
      Instantiate(*app.GetAssets().Load<SceneObject>("page.yaml"))->GetComponentInChildren<PooledScrollRect>();
  const Ref<SceneObject> rowTemplate = app.GetAssets().Load<SceneObject>("row.yaml");

  const auto rows = static_cast<int>(state.range(0));
  float direction = 1, wantedDirection = 1;
  int64_t filledRows = 0, turns = 0;
  list->CreateItemCallback = [&](int index, Ref<SceneObject> pooled) -> Ref<SceneObject> {
    if (index >= rows) return nullptr;
    if (index == 0 || index == rows - 1) wantedDirection = index == 0 ? 1 : -1;
    ++filledRows;
    const Ref<SceneObject> row = pooled ? pooled : Instantiate(*rowTemplate);
    row->GetComponentInChildren<Label>(Inactive::Include)->SetText("Player " + std::to_string(10'000 + index));
    return row;
  };

  // The finger moves for four frames, and the list glides for four. It turns round as soon as an end comes into view.
  int step = 0;
  for (auto _ : state) {
    if (wantedDirection != direction) {
      if (step > 0 && step <= 4) Input::Current().Post(TouchEvent{0, TouchPhase::Cancelled, {640, 360}});
      direction = wantedDirection;
      step = 0;
      ++turns;
    }
    const TouchPhase phase = step == 0 ? TouchPhase::Began : step < 4 ? TouchPhase::Moved : TouchPhase::Ended;
    if (step <= 4) Input::Current().Post(TouchEvent{0, phase, {640, 360 + direction * 70 * static_cast<float>(step)}});
    step = (step + 1) % 9;
    app.Frame(1.0 / 60);
  }
  state.counters["rows a frame"] =
      benchmark::Counter(static_cast<double>(filledRows), benchmark::Counter::kAvgIterations);
  state.counters["turns"] = static_cast<double>(turns);
  state.counters["objects"] = static_cast<double>(list->Content()->Owner().Children().size());
}
BENCHMARK(FlingPooledList)->Arg(50)->Arg(10'000)->Iterations(30'000)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace game
