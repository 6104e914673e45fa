// The cost of a whole battle, up to the largest crowd that a phone has to handle.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include <algorithm>
#include <chrono>

#include "benchmarks/allocations.h"
#include "master_data/game_data.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/entities/entity_library.h"
#include "simulation/match/game_model.h"
#include "tests/project_folders.h"

namespace game {
namespace {

/// A battle that is kept at a constant number of units: half of them fight, the others walk.
class EndlessBattle {
 public:
  EndlessBattle(const EntityLibrary& blueprints, const core::GameConfig& config, int32_t unitCount)
      : match_(1, GetMap(), nullptr, GetPlayers(), blueprints, GameConfig(config)) {
    for (const int32_t side : {0, 1}) {
      const Fixed3 place(side == 0 ? -34 : 34, 0, side == 0 ? 38 : -38);
      Spawn("gate", 1 - side, place);
      gates_[side] = place;
    }
    for (int32_t i = 0; i < unitCount; ++i) places_.push_back(GetPlace(i, unitCount));
    match_.Scene()->EntityAdded.Add<&EndlessBattle::OnEntityAdded>(this);
  }

  GameModel* Match() { return &match_; }
  int64_t SpawnCount() const { return spawnCount_; }

  /// Respawns dead units, and moves walkers that have arrived back to their start.
  void Reinforce() {
    for (Place& place : places_) {
      if (!place.Unit || IsDead(place.Unit)) place.Unit = Spawn(place.Blueprint, place.Side, place.Position);
      if (!place.IsWalking) continue;
      const Fixed3 way = GetPosition(place.Unit) - gates_[place.Side];
      if (way.Magnitude() < 12) SetPosition(place.Unit, place.Position);
    }
  }

 private:
  struct Place {
    const char* Blueprint;
    int32_t Side;
    Fixed3 Position;
    bool IsWalking;
    Entity* Unit = nullptr;
  };

  static core::Zoziz GetMap() { return {}; }
  static std::vector<core::ZozizPlayer> GetPlayers() {
    std::vector<core::ZozizPlayer> players(2);
    players[0].set_playerid("a");
    players[1].set_playerid("b");
    return players;
  }

  static Place GetPlace(int32_t i, int32_t count) {
    const int32_t side = i % 2;
    const int32_t place = i / 4;
    if (i % 4 >= 2) {
      // In a column along the edge, towards the gate at its end.
      const int32_t front = side == 0 ? 1 : -1;
      return {"raiders", side, Fixed3(-34 * front + place % 3, 0, (place / 3 % 30 - 38) * front), true};
    }
    // Opposite each other, in groups all over the middle.
    const int32_t columns = std::max(1, Fixed::RoundToInt(Fixed::Sqrt(Fixed(count) / 4)));
    const Fixed spacing = Fixed(36) / columns;
    const char* blueprint = place % 3 == 2 ? "crossbowmen" : side == 0 ? "raiders" : "shieldmen";
    return {blueprint, side, Fixed3(place % columns * spacing - 18, 0, place / columns * spacing - 18 + side * 2),
            false};
  }

  Entity* Spawn(const char* blueprint, int32_t side, const Fixed3& position) {
    return match_.Scene()->Spawn(blueprint, [&](Entity* entity) {
      SetPosition(entity, position);
      SetRuntimeLevel(entity, 1);
      SetFaction(entity, match_.GetPlayerFaction(side));
    });
  }

  void OnEntityAdded(IReadOnlyEntitySet*, Entity*) { ++spawnCount_; }

  GameModel match_;
  Fixed3 gates_[2];
  std::vector<Place> places_;
  int64_t spawnCount_ = 0;
};

/// Reports the speed relative to real time, the time per frame, the allocations per frame in which nothing spawns, and
/// the total memory growth. Each frame's time is the minimum over all runs.
void BattleOf(benchmark::State& state) {
  constexpr int32_t FRAMES = 3 * 60 * 16;
  const GameData data = ReadGameDataSources(SourceFolder() / "content");
  const EntityLibrary blueprints(data.entities);
  std::vector<double> seconds(FRAMES, 1e9);
  int64_t allocations = 0;
  int64_t quietFrames = 0;
  size_t memory = 0;
  for (auto _ : state) {
    const size_t memoryBefore = mallinfo2().uordblks;
    EndlessBattle battle(blueprints, data.game, static_cast<int32_t>(state.range(0)));
    for (double& least : seconds) {
      const int64_t spawnsBefore = battle.SpawnCount();
      battle.Reinforce();
      const int64_t allocationsBefore = CountAllocations();
      const auto start = std::chrono::steady_clock::now();
      battle.Match()->SimulateFrame();
      const std::chrono::duration<double> elapsed = std::chrono::steady_clock::now() - start;
      least = std::min(least, elapsed.count());
      if (battle.SpawnCount() > spawnsBefore) continue;
      ++quietFrames;
      allocations += CountAllocations() - allocationsBefore;
    }
    memory = mallinfo2().uordblks - memoryBefore;
  }
  double total = 0;
  for (const double frame : seconds) total += frame;
  std::ranges::sort(seconds);
  state.counters["times_real_time"] = FRAMES / 16.0 / total;
  state.counters["median_us"] = seconds[FRAMES / 2] * 1e6;
  state.counters["worst_us"] = seconds.back() * 1e6;
  state.counters["allocations"] =
      static_cast<double>(allocations) / static_cast<double>(std::max<int64_t>(1, quietFrames));
  state.counters["quiet_frames"] = static_cast<double>(quietFrames);
  state.counters["megabytes"] = static_cast<double>(memory) / 1e6;
}
BENCHMARK(BattleOf)->Arg(25)->Arg(100)->Arg(400)->Iterations(5)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace game
