// The engine's objects, on a screen of 300 objects with 900 components beside their transforms.
#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include <string>
#include <vector>

#include "benchmarks/allocations.h"
#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/assets/wired_event.h"
#include "engine/scene/instantiate.h"
#include "tests/temporary_folder.h"

namespace game {
namespace {

// Times loading, instantiating and searching a screen of scene objects, and running frames in
// which little happens. The screen is written as text into a temporary folder, and ScreenClient
// registers the component classes under the names in that text, starts an app and loads the
// screen. Each benchmark makes its own ScreenClient, so none depends on what another did. The two
// searches look for the same interface: one through the scene's own search, the other with a
// dynamic_cast on a list gathered beforehand.
class IClickable {
 protected:
  ~IClickable() = default;
  virtual void Click() = 0;
};

// The number does nothing but make distinct types with equal fields, so that each can be
// registered under its own name and searched for separately.
template <int Kind>
class Widget : public SceneComponent {
 public:
  void Describe(Fields& fields) override {
    fields.Add("text", text_);
    fields.Add("size", size_);
    fields.Add("color", color_);
    fields.Add("margins", margins_);
    fields.Add("isShown", isShown_);
    fields.Add("partner", partner_);
  }

 private:
  void OnEnabled() override { isShown_ = true; }

  std::string text_;
  float size_ = 0;
  Color color_;
  Vector4 margins_{0};
  bool isShown_ = false;
  Ref<SceneObject> partner_;
};

class ClickableWidget final : public Widget<2>, public IClickable {
  void Click() override {}
};

/// Thirty rows of ten objects. One object in each row can be clicked.
std::string WriteScreen() {
  // Inserted as an argument of the format call, so its braces are single. It begins with a line
  // break because it follows the colon after the row's name.
  const std::string common = R"(
    Caption: {text: army_title, size: 24, color: "#FFD84A"}
    Icon: {margins: [1, 2, 3, 4], partner: ..})";
  std::string text;
  for (int row = 0; row < 30; ++row) {
    text += fmt::format("/Row{}:{}\n    Clickable: {{partner: Cell0}}\n", row, common);
    // The row itself is the tenth object. Each of the ten has three components, which gives 30 *
    // 10 * 3 = 900.
    for (int cell = 0; cell < 9; ++cell) {
      text += fmt::format("    /Cell{}:\n      Caption: {{text: army_unit, size: 18, color: \"#FFFFFF\"}}\n", cell);
      text += "      Icon: {margins: [1, 2, 3, 4], partner: ..}\n      Icon#2: {size: 2}\n";
    }
  }
  return text;
}

struct ScreenClient {
  AppOptions MakeOptions() const {
    Folder.Write("assets/screen.yaml", WriteScreen());
    AppOptions options;
    options.Device = DeviceOptions::InFolder(Folder.Path(), Folder.Path());
    options.Classes.Register<Widget<0>>("Caption");
    options.Classes.Register<Widget<1>>("Icon");
    options.Classes.Register<ClickableWidget>("Clickable");
    return options;
  }

  // The order of these members matters. MakeOptions writes into Folder while Client is being
  // initialised, Scope needs Client, and Screen is loaded through it. Destruction runs the other
  // way, so the folder goes last.
  TemporaryFolder Folder;
  App Client{MakeOptions()};
  App::Scope Scope{Client};
  Ref<SceneObject> Screen = Client.GetAssets().Load<SceneObject>("screen");
};

void LoadScreen(benchmark::State& state) {
  ScreenClient client;
  // Drops the client's own reference, which would otherwise keep the screen in use when unused
  // assets are unloaded.
  client.Screen = nullptr;
  for (auto _ : state) {
    client.Client.GetAssets().UnloadUnused();
    client.Client.Frame(0);
    client.Client.GetAssets().Load<SceneObject>("screen");
  }
}
BENCHMARK(LoadScreen)->Unit(benchmark::kMillisecond);

void InstantiateScreen(benchmark::State& state) {
  ScreenClient client;
  for (auto _ : state) {
    const Ref<SceneObject> screen = Instantiate(*client.Screen);
    // Removing the copy is not timed, but it has to happen in each iteration or the copies would
    // pile up in the scene.
    state.PauseTiming();
    screen->DestroyImmediate();
    client.Client.Frame(0);
    state.ResumeTiming();
  }
}
BENCHMARK(InstantiateScreen)->Unit(benchmark::kMicrosecond);

void SearchScreen(benchmark::State& state) {
  ScreenClient client;
  const Ref<SceneObject> screen = Instantiate(*client.Screen);
  for (auto _ : state) benchmark::DoNotOptimize(screen->GetComponentsInChildren<IClickable>());
}
BENCHMARK(SearchScreen)->Unit(benchmark::kMicrosecond);

void SearchScreenWithPlainCasts(benchmark::State& state) {
  ScreenClient client;
  // Gathered before the loop, so that the loop times the casts and not the walk through the
  // children.
  const std::vector<Ref<SceneComponent>> all = Instantiate(*client.Screen)->GetComponentsInChildren<SceneComponent>();
  for (auto _ : state) {
    for (const Ref<SceneComponent>& one : all) benchmark::DoNotOptimize(dynamic_cast<IClickable*>(one.Get()));
  }
}
BENCHMARK(SearchScreenWithPlainCasts)->Unit(benchmark::kMicrosecond);

/// A frame over 10,000 objects. As many of them as the argument says have a routine that is waiting.
void IdleFrame(benchmark::State& state) {
  ScreenClient client;
  // 34 screens of 300 objects make 10,200.
  for (int i = 0; i < 34; ++i) Instantiate(*client.Screen);
  const std::vector<Ref<Widget<0>>> labels = CurrentScene().FindComponents<Widget<0>>();
  // The delay is so long that no routine comes due while the benchmark runs.
  for (size_t i = 0; i < static_cast<size_t>(state.range(0)); ++i) labels[i]->CallLater(1e9, [] {});
  // Runs one frame before counting starts, so that what the first frame does after the spawning is
  // left out of the result.
  client.Client.Frame(1);
  const int64_t before = CountAllocations();
  for (auto _ : state) client.Client.Frame(1.0 / 60);
  const auto allocations = static_cast<double>(CountAllocations() - before);
  // The sum over all timed frames, not an average.
  state.counters["allocations"] = allocations;
}
BENCHMARK(IdleFrame)->Arg(0)->Arg(1000)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace game
