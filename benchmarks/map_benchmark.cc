// The map of a campaign, whose land is photographed when it opens.
#include <benchmark/benchmark.h>

#include <algorithm>

#include "benchmarks/content_client.h"
#include "client/menus/campaign/campaign_map.h"
#include "engine/scene/instantiate.h"

namespace game {

namespace {

template <class Action>
double MeasureMilliseconds(const Action& action) {
  const Stopwatch watch;
  action();
  return watch.Milliseconds();
}

/// The frame in which the map opens, for the first time and again, and the longest one while it scrolls. The aim is 33
/// without a graphics card.
void OpenMap(benchmark::State& state) {
  ContentClient client(true);
  const auto load = [](const char* name) { return App::Current().GetAssets().Load<SceneObject>(name); };
  const Ref<SceneObject> screen = Instantiate(*load("menus/campaign/map_frame.yaml"));
  for (int i = 0; i < 10; ++i) client.Frame(1.0 / 60);
  for (auto _ : state) {
    for (const char* name : {"first", "again"}) {
      Ref<CampaignMap> map;
      state.counters[name] = MeasureMilliseconds([&] {
        map = Instantiate(*load("menus/campaign/maps/embers.yaml"), screen->FindDescendant("Map").Get())
                  ->GetComponent<CampaignMap>();
        map->SetData({.Campaign = 1, .Sieges = 4, .Current = 2, .SiegesWithGoodRewards = {}});
        client.Frame(1.0 / 60);
      });
      map->Start(map->MoveScrollRect(Vector2(0), 1));
      double longest = 0;
      for (int i = 0; i < 60; ++i) {
        longest = std::max(longest, MeasureMilliseconds([&] { client.Frame(1.0 / 60); }));
      }
      state.counters["scrolling"] = longest;
      map->Owner().Destroy();
      client.Frame(1.0 / 60);
    }
  }
}
BENCHMARK(OpenMap)->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace

}  // namespace game
