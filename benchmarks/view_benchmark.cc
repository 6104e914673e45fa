// What snapshots and interpolation add to the cost of a battle, at 60 displayed frames a second.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <numeric>

#include "base/log.h"
#include "benchmarks/endless_battle.h"
#include "client/battle/runner/game_controller.h"
#include "client/battle/view/game_view.h"
#include "engine/app/app.h"
#include "master_data/game_data.h"
#include "tests/project_folders.h"
#include "tests/temporary_folder.h"

namespace game {
namespace {

constexpr size_t VIEW_FRAMES = 3 * 60 * 16;

/// The microseconds of each simulated frame. Each is the minimum over all runs, which leaves out the machine's noise.
class FrameCosts {
 public:
  template <class Work>
  void Measure(size_t frame, const Work& work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    const std::chrono::duration<double, std::micro> elapsed = std::chrono::steady_clock::now() - start;
    least_[frame] = std::min(least_[frame], elapsed.count());
  }
  double Mean(size_t from = 0, size_t to = VIEW_FRAMES) const {
    return std::accumulate(least_.data() + from, least_.data() + to, 0.0) / static_cast<double>(to - from);
  }

 private:
  std::vector<double> least_ = std::vector<double>(VIEW_FRAMES, 1e9);
};

void WatchBattle(EndlessBattle& battle, const GameConfig& config, FrameCosts* sampled, FrameCosts* shown) {
  const TemporaryFolder folder;
  AppOptions options;
  options.Device = DeviceOptions::InFolder(folder.Path(), folder.Path());
  App app(std::move(options));
  const App::Scope scope(app);
  const LogRedirect silence([](LogType, const std::string&) {});  // about the graphics, which this client doesn't have
  GameModel& model = *battle.Match();
  GameController controller(battle.TakeMatch(), {.HasThread = false});
  StaticViewFaction south(*model.GetPlayerFaction(0)), north(*model.GetPlayerFaction(1));
  GameView view(config, {&south, &north}, 0, controller, model.EntityLibrary());
  view.Paused = false;
  view.Sync(model, controller.LastStateDelta());
  app.Frame(1.0 / 60);
  for (size_t frame = 0; frame < VIEW_FRAMES; ++frame) {
    battle.Reinforce();
    sampled->Measure(frame, [&] {
      controller.StartSimulateFrame(nullptr);
      controller.FinishFrame();
    });
    shown->Measure(frame, [&] {
      view.Sync(model, controller.LastStateDelta());
      for (int i = frame % 4 == 0 ? 3 : 4; i > 0; --i) view.Update();  // 60 for every 16
      app.Frame(1.0 / 60);                                             // destroys the anchors of the dead
    });
  }
  view.Dispose();
}

/// Reports microseconds for each simulated frame. `ratio` is snapshots and view against the simulation, and `growth` is
/// the view's last minute against its second.
void ViewOf(benchmark::State& state) {
  const GameData data = ReadGameDataSources(SourceFolder() / "content");
  const EntityLibrary blueprints(data.entities);
  const auto units = static_cast<int32_t>(state.range(0));
  FrameCosts plain, sampled, shown;
  for (auto _ : state) {
    EndlessBattle unseen(blueprints, data.game, units);
    for (size_t frame = 0; frame < VIEW_FRAMES; ++frame) {
      unseen.Reinforce();
      plain.Measure(frame, [&] { unseen.Match()->SimulateFrame(); });
    }
    EndlessBattle seen(blueprints, data.game, units);
    WatchBattle(seen, GameConfig(data.game), &sampled, &shown);
  }
  state.counters["simulation_us"] = plain.Mean();
  state.counters["snapshots_us"] = sampled.Mean() - plain.Mean();
  state.counters["view_us"] = shown.Mean();
  state.counters["ratio"] = (sampled.Mean() - plain.Mean() + shown.Mean()) / plain.Mean();
  constexpr size_t MINUTE = VIEW_FRAMES / 3;
  state.counters["growth"] = shown.Mean(2 * MINUTE) / shown.Mean(MINUTE, 2 * MINUTE);
  state.counters["simulation_growth"] = plain.Mean(2 * MINUTE) / plain.Mean(MINUTE, 2 * MINUTE);
}
BENCHMARK(ViewOf)->Arg(100)->Arg(400)->Iterations(5)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace game
