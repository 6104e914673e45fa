// The army screen, and what more armies add to the loading of a battle. All times are in milliseconds.
#include <benchmark/benchmark.h>

#include <algorithm>

#include "benchmarks/content_client.h"
#include "client/content/documents.h"
#include "client/flow/flow_scene_object.h"
#include "client/menus/army/unit_library.h"
#include "client/player/data/player_data_service.h"
#include "client/toolkit/lists/scroll_rect_paginator.h"
#include "engine/scene/instantiate.h"
#include "protocol/armies.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/entity_library.h"

namespace game {

namespace {

/// Owns all units, and has that many armies without an empty slot.
class Collector : public ContentClient {
 public:
  Collector(bool isDrawn, int armyCount) : ContentClient(isDrawn) {
    using namespace dtos::inventory;
    Units units;
    Armies armies;
    const UnitCategory rules[] = {HERO, HERO, BASICUNIT, BASICUNIT, BASICUNIT, BASICUNIT, SIEGEENGINE, SIEGEENGINE};
    for (int army = 0; army < armyCount; ++army) {
      armies.add_armies()->set_id(std::to_string(army));
      for (const UnitCategory rule : rules) armies.mutable_armies(army)->add_slots()->set_slotrule(rule);
    }
    const auto library = GetDocument<EntityLibrary>();
    for (size_t position = 0; const Entity* entity = library->Next(&position);) {
      if (GetDeployAmount(entity) == 0) continue;
      Unit* unit = units.add_units();
      unit->set_id(entity->UID());
      unit->set_level(1);
      unit->set_xp(7);
      GiveToArmy(armies, *entity);
    }
    Services::Get<PlayerDataService>().Data().UpdateUnits(units);
    Services::Get<PlayerDataService>().Data().UpdateArmies(armies);
  }

  Ref<SceneObject> Open(const char* name) {
    const Ref<SceneObject> screen = Instantiate(*App::Current().GetAssets().Load<SceneObject>(name));
    events_ = std::make_shared<EventChannel>();
    screen->GetComponent<FlowSceneObject>()->Initialize(events_, std::make_shared<DataChannel>());
    return screen;
  }
  EventChannel& Events() { return *events_; }

  /// Of that many frames at 60 a second.
  double LongestFrame(int frames) {
    double longest = 0;
    for (int i = 0; i < frames; ++i) {
      const Stopwatch watch;
      Frame(1.0 / 60);
      longest = std::max(longest, watch.Milliseconds());
    }
    return longest;
  }

 private:
  /// Into the first free slot for it. All armies together have one for most units; houses don't matter here.
  static void GiveToArmy(dtos::inventory::Armies& armies, const Entity& unit) {
    for (dtos::inventory::Army& army : *armies.mutable_armies()) {
      for (dtos::inventory::ArmySlot& slot : *army.mutable_slots()) {
        if (!slot.unitid().empty() || (slot.slotrule() & GetUnitCategory(&unit)) == 0) continue;
        return slot.set_unitid(unit.UID());
      }
    }
  }

  std::shared_ptr<EventChannel> events_;
};

/// The longest frames while the screen opens from the main menu for the first time and again, while pages turn, and at
/// rest. The aim is 33 without a graphics card. With the argument 0, nothing is drawn.
void ArmyScreen(benchmark::State& state) {
  Collector client(state.range(0) != 0, 3);
  client.Frame(1.0 / 60);  // the splash
  const Ref<SceneObject> stage = client.Open("menus/main/stage.yaml");
  const Ref<SceneObject> menu = client.Open("menus/main/main_menu.yaml");
  client.LongestFrame(480);  // which prepares it
  stage->Destroy();
  menu->Destroy();
  for (auto _ : state) {
    for (const char* name : {"first", "again"}) {
      const Stopwatch opening;
      const Ref<SceneObject> screen = client.Open("menus/army/army.yaml");
      client.Frame(1.0 / 60);
      const double firstFrame = opening.Milliseconds();
      state.counters[name] = std::max(firstFrame, client.LongestFrame(90));
      const Ref<ScrollRectPaginator> pages = screen->GetComponentInChildren<ScrollRectPaginator>();
      double longest = 0;
      for (int turn = 0; turn < 4; ++turn) {
        turn % 2 == 0 ? pages->SetNextPage(false) : pages->SetPreviousPage(false);
        longest = std::max(longest, client.LongestFrame(60));
      }
      state.counters["scrolling"] = longest;
      state.counters["resting"] = client.LongestFrame(20);
      screen->Destroy();
      client.LongestFrame(10);
    }
  }
}
BENCHMARK(ArmyScreen)->Arg(0)->Arg(1)->Iterations(1)->Unit(benchmark::kMillisecond);

/// Until a siege can begin, with one army and with three. The aim is that the main thread works for less than 1 s, with
/// the GLIBC_TUNABLES of `play`.
void LoadingOfArmies(benchmark::State& state) {
  Collector client(true, static_cast<int>(state.range(0)));
  for (auto _ : state) {
    const double start = GetCpuMilliseconds(CLOCK_THREAD_CPUTIME_ID);
    const Ref<SceneObject> screen = client.Open("battle/hud/loading.yaml");
    bool isLoaded = false;
    client.Events().EventFired.Subscribe(screen.Get(), [&](const auto&...) { isLoaded = true; });
    int frames = 0;
    for (; !isLoaded; ++frames) client.Frame(1.0 / 60);
    state.counters["main_ms"] = GetCpuMilliseconds(CLOCK_THREAD_CPUTIME_ID) - start;
    state.counters["frames"] = frames;
  }
}
BENCHMARK(LoadingOfArmies)->Arg(1)->Arg(3)->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace

}  // namespace game
