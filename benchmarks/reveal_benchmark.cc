// The reveal of a key, from the tap that opens it until its last card.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <memory>
#include <vector>

#include "benchmarks/content_client.h"
#include "client/connection/network_manager_service.h"
#include "client/flow/flow_scene_object.h"
#include "client/menus/main_menu/smooth_edges.h"
#include "client/menus/reveal/gacha_reward_screen.h"
#include "client/player/data/player_data_service.h"
#include "engine/scene/instantiate.h"

namespace game {
namespace {

constexpr int FRAMES_PER_SECOND = 30;
constexpr int CURTAIN_FRAMES = 12;

dtos::inventory::Units MakeUnits() {
  dtos::inventory::Units units;
  for (const char* id : {"raiders", "warden", "windwalker", "leapers", "ember"}) {
    dtos::inventory::Unit& unit = *units.add_units();
    unit.set_id(id);
    unit.set_level(1);
    unit.set_xp(1);
  }
  return units;
}

Ref<FlowSceneObject> Show(const std::string& screenTemplate) {
  const auto shown = App::Current().GetAssets().Load<SceneObject>(screenTemplate);
  const auto screen = Instantiate(*shown)->GetComponent<FlowSceneObject>();
  screen->Initialize(std::make_shared<EventChannel>(), std::make_shared<DataChannel>());
  return screen;
}

/// Each frame with the software renderer, loading included, if no other program ran. The aim is that none takes more
/// than 33 ms, except in the dark behind the curtain.
void RevealFrame(benchmark::State& state) {
  ContentClient client(true);
  ContentClient::SetQuality(-1);
  Services::Get<PlayerDataService>();
  const dtos::inventory::Units units = MakeUnits();
  ServerConnection().Publish(msgtypes::Units, units);
  const auto reward = std::make_shared<dtos::inventory::GachaReward>();
  reward->set_keyid("embers_omega");
  reward->set_softcurrency(1500);
  for (const auto& unit : units.units()) {
    dtos::inventory::UnitReward& given = *reward->add_units();
    given.set_unitid(unit.id());
    given.set_count(1);
  }
  // The player comes from the menu, which loads the reveal meanwhile.
  Show("menus/main/stage.yaml")->GetComponent<SmoothEdges>()->SetEnabled(false);  // as it does by itself here
  Show("menus/main/main_menu.yaml");
  for (int i = 0; i < 4 * FRAMES_PER_SECOND; ++i) client.Frame(1.0 / FRAMES_PER_SECOND);

  const Ref<FlowSceneObject> screen = Show("menus/reveal/reveal.yaml");
  screen->ReceiveInput("Input",
                       std::make_shared<DataChannel>(DataChannel{{GachaRewardScreen::GACHA_REWARD_PARAMETER, reward}}));
  std::vector<double> times;
  for (auto _ : state) {
    const Stopwatch watch;
    if (times.size() % (3 * FRAMES_PER_SECOND) == 0) screen->GetComponent<GachaRewardScreen>()->OnContinueClicked();
    client.Frame(1.0 / FRAMES_PER_SECOND);
    times.push_back(watch.Milliseconds());
    state.SetIterationTime(times.back() / 1e3);
  }
  state.counters["worst_behind_curtain_ms"] = *std::max_element(times.begin(), times.begin() + CURTAIN_FRAMES);
  state.counters["worst_ms"] = *std::max_element(times.begin() + CURTAIN_FRAMES, times.end());
}
BENCHMARK(RevealFrame)->Iterations(21 * FRAMES_PER_SECOND)->UseManualTime()->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace game
