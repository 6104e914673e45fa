// A screen of 302 graphics: a masked list of 50 cards, each with a button, two icons, a bar and two labels. Without a
// graphics processor a frame is only our own work. With one, the driver's comes on top.
#include <benchmark/benchmark.h>

#include <string>
#include <vector>

#include "benchmarks/allocations.h"
#include "engine/app/app.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/canvas_system.h"
#include "engine/canvas/hit_test.h"
#include "engine/graphics/graphics.h"
#include "engine/scene/instantiate.h"
#include "engine/text/label.h"
#include "engine/window/window.h"
#include "tests/project_folders.h"
#include "tests/temporary_folder.h"

namespace game {
namespace {

// The root and the panel have one image each, the two graphics beyond the six of every card: 50 *
// 6 + 2 = 302. `Cards` has no graphic of its own; its grid lays out the cards that are
// instantiated under it.
constexpr const char* CARD_LIST = R"(
RectTransform: {}
Canvas: {}
CanvasScaler: {}
GraphicRaycaster: {}
Image: {color: "#B8608C"}
/Panel:
  RectTransform: {anchors: Fill, size: -20}
  Image: {sprite: ui/panel.svg}
  RectMask: {}
  /Cards:
    RectTransform: {anchors: Fill, size: -30}
    GridLayoutGroup: {cellSize: [116, 126], spacing: 6}
)";

// The benchmarks below look up `Icon` and `Price` by name and take the `CanvasGroup` from the
// card's root, so these must stay where they are.
constexpr const char* LIST_CARD = R"(
RectTransform: {}
Image: {sprite: ui/button_dark.svg}
CanvasGroup: {}
/Icon: {RectTransform: {position: [0, 24], size: 56}, Image: {sprite: ui/icons/helmet.svg}}
/Name: {RectTransform: {position: [0, -14], size: [110, 22]}, Label: {text: Shieldmaiden, size: 15, style: fonts/title.yaml}}
/Bar: {RectTransform: {position: [0, -38], size: [90, 18]}, Image: {sprite: ui/bar_fill.svg, color: "#2F7DFF", type: Filled, fillAmount: 0.7}}
/Coin: {RectTransform: {position: [-40, -38], size: 24}, Image: {sprite: ui/icons/coin.svg}}
/Price: {RectTransform: {position: [4, -38], size: [70, 20]}, Label: {text: "12,480", size: 15}}
)";

// Owns an app that runs on a temporary folder with the two layouts. The order of the members
// matters: `MakeOptions` writes into `Folder` while `Client` is being initialised, so the folder
// has to be declared first, and `Scope` needs the finished `Client`. Destruction goes the other
// way round, so the folder outlives the app.
struct CanvasClient {
  explicit CanvasClient(Gpu* processor = nullptr) : Client(MakeOptions(processor)) {
    Cards = Instantiate(*Client.GetAssets().Load<SceneObject>("list.yaml"))->FindDescendant("Cards");
    for (int i = 0; i < 50; ++i) Instantiate(*Client.GetAssets().Load<SceneObject>("card.yaml"), Cards.Get());
  }

  AppOptions MakeOptions(Gpu* processor) const {
    Folder.Write("assets/list.yaml", CARD_LIST);
    Folder.Write("assets/card.yaml", LIST_CARD);
    AppOptions options;
    options.Device = DeviceOptions::InFolder(Folder.Path(), Folder.Path());
    // The layouts name sprites and a font style that are not written to the temporary folder, so
    // these have to come from the built content.
    options.MoreAssets = {BuildFolder() / "content/assets"};
    options.Screen.Processor = processor;
    return options;
  }

  SceneObject& MiddleCard() const { return *Cards->Children()[25]; }

  /// Times frames, each after a change that gets a number from 0 to 19. A first round lets all lists reach their size.
  template <class Change>
  void MeasureFrames(benchmark::State& state, const Change& change) {
    // The count runs on from the warm-up into the timed loop. Forty frames are two whole rounds of
    // the 20 steps, so the first timed frame gets 40 % 20 = 0, as if the rounds had never been
    // interrupted.
    int step = 0;
    const auto runFrame = [&] {
      change(step++ % 20);
      Client.Frame(Clock::FIXED_STEP);
    };
    while (step < 40) runFrame();
    const CanvasSystem::Statistics& counted = CanvasSystem::Current().Counted();
    // `counted` is a reference whose numbers go on changing, so the starting values have to be
    // copied.
    const CanvasSystem::Statistics before = counted;
    const int64_t layoutsBefore = CanvasUpdater::Current().LayoutCount(), allocationsBefore = CountAllocations();
    for (auto _ : state) runFrame();
    const auto report = [&](const char* name, int64_t count) {
      state.counters[name] = benchmark::Counter(static_cast<double>(count), benchmark::Counter::kAvgIterations);
    };
    // The argument is computed before the counter is stored, so the allocations for the counters
    // themselves stay out of the number. This report has to remain the first.
    report("allocations", CountAllocations() - allocationsBefore);
    report("layouts", CanvasUpdater::Current().LayoutCount() - layoutsBefore);
    report("meshings", counted.Meshings - before.Meshings);
    report("uploads", counted.Assemblies - before.Assemblies);
    // Read once after the loop and not divided by the iterations, unlike the counters above.
    state.counters["draws"] = static_cast<double>(Graphics::Current().Counted().DrawCalls);
  }

  TemporaryFolder Folder;
  App Client;
  App::Scope Scope{Client};
  Ref<SceneObject> Cards;
};

void CanvasUnchanged(benchmark::State& state) {
  // The temporary client lives until the end of the statement, and so through the entire
  // measurement.
  CanvasClient().MeasureFrames(state, [](int) {});
}
BENCHMARK(CanvasUnchanged)->Unit(benchmark::kMicrosecond);

void CanvasWithOneChangedLabel(benchmark::State& state) {
  CanvasClient client;
  const Ref<Label> price = client.MiddleCard().FindChild("Price")->GetComponent<Label>();
  // The text goes from 990 to 1009 and gains a digit at step 10. It differs from the previous
  // frame's even when the steps start again.
  client.MeasureFrames(state, [&](int step) { price->SetText(std::to_string(990 + step)); });
}
BENCHMARK(CanvasWithOneChangedLabel)->Unit(benchmark::kMicrosecond);

void CanvasWithOneFadingGroup(benchmark::State& state) {
  CanvasClient client;
  const Ref<CanvasGroup> group = client.MiddleCard().GetComponent<CanvasGroup>();
  // Alpha rises from 0 to 0.95 and then falls back to 0, so each frame has a new value.
  client.MeasureFrames(state, [&](int step) { group->SetAlpha(static_cast<float>(step) / 20); });
}
BENCHMARK(CanvasWithOneFadingGroup)->Unit(benchmark::kMicrosecond);

void CanvasWithOneBlinkingIcon(benchmark::State& state) {
  CanvasClient client;
  const Ref<Graphic> icon = client.MiddleCard().FindChild("Icon")->GetComponent<Graphic>();
  // As the number of steps is even, the icon also toggles when they start again: step 19 turns it
  // off, step 0 on.
  client.MeasureFrames(state, [&](int step) { icon->SetEnabled(step % 2 == 0); });
}
BENCHMARK(CanvasWithOneBlinkingIcon)->Unit(benchmark::kMicrosecond);

void CanvasScrolling(benchmark::State& state) {
  CanvasClient client;
  RectTransform& cards = GetRectTransform(*client.Cards);
  client.MeasureFrames(state, [&](int step) { cards.SetAnchoredPosition(Vector2(0, step * 7)); });
}
BENCHMARK(CanvasScrolling)->Unit(benchmark::kMicrosecond);

void CanvasWithHitTest(benchmark::State& state) {
  std::vector<Ref<Graphic>> hits;
  // The point moves from x = 0 to x = 1140. The test runs inside the timed frame, so its cost is
  // the difference from `CanvasUnchanged`.
  CanvasClient().MeasureFrames(state, [&](int step) { RaycastCanvases(Vector2(step * 60, 360), &hits); });
}
BENCHMARK(CanvasWithHitTest)->Unit(benchmark::kMicrosecond);

void CanvasWithDriver(benchmark::State& state) {
  Window window({"Benchmark", {64, 64}, true});
  // Declared after the window, so that it is destroyed before the window whose processor it uses.
  CanvasClient client(window.GetScreenOptions().Processor);
  // Reading the last frame's pixels waits for the driver's threads.
  client.MeasureFrames(state, [](int) { Graphics::Current().ReadPixels(Graphics::Current().ScreenTarget()); });
}
// The CPU time covers the whole process, because the driver may work on threads of its own.
BENCHMARK(CanvasWithDriver)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();

}  // namespace
}  // namespace game
