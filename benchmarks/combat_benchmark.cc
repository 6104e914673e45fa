// The cost per frame of projectiles and of line-of-fire tests in a large battle.
#include <benchmark/benchmark.h>

#include "simulation/combat/projectile_component.h"
#include "simulation/combat/ranged_unit_component.h"
#include "simulation/combat/trajectory_utils.h"
#include "tests/simulation/battle.h"

namespace game {
namespace {

core::RangedUnitComponent Bow() {
  core::RangedUnitComponent bow;
  *bow.mutable_sprojectilespeed() = ToStored(20);
  *bow.mutable_sprojectilegravity() = ToStored(10);
  *bow.mutable_sprojectileoffset() = ToStored(Fixed3(0, 2, 1));
  *bow.mutable_sprojectiledata()->mutable_smaxflighttime() = ToStored(5);
  return bow;
}

/// 300 walls and units, spread over an 80 by 80 battlefield.
struct Battlefield {
  Battle battle{StoredEntity("archer", Health(100), Body(1), Bow()), StoredEntity("wall", Health(100), Body(1)),
                StoredEntity("arrow")};
  // With a fixed seed, each new battlefield gets the same layout, so iterations and runs can be
  // compared.
  RNG random{7};
  std::vector<Entity*> archers;

  Battlefield() {
    // Every third entity is an archer, which gives 100 archers and 200 walls. Even and odd numbers
    // go to different sides, 150 each.
    for (int i = 0; i < 300; ++i) {
      const bool isArcher = i % 3 == 0;
      Faction* side = i % 2 == 0 ? &battle.Attackers : &battle.Defenders;
      Entity* entity = battle.Place(isArcher ? "archer" : "wall", side, Somewhere(0));
      if (isArcher) archers.push_back(entity);
    }
  }

  // Each call advances `random`, so an additional call changes all places drawn after it.
  Fixed3 Somewhere(Fixed height) {
    const Fixed x = RNGUtils::RandomBetween(random, Fixed(-40), Fixed(40));
    const Fixed z = RNGUtils::RandomBetween(random, Fixed(-40), Fixed(40));
    return {x, height, z};
  }
};

void FrameWith200Projectiles(benchmark::State& state) {
  constexpr int FRAMES = 16;
  core::ProjectileComponent settings;
  *settings.mutable_smaxflighttime() = ToStored(100);
  for (auto _ : state) {
    state.PauseTiming();
    {
      Battlefield field;
      for (int i = 0; i < 200; ++i) {
        const Fixed3 from = field.Somewhere(10);
        // Both points have height 10, so the projectile starts out horizontally, at speed 20.
        const Fixed3 velocity = (field.Somewhere(10) - from).Normalized() * 20;
        // The 200 projectiles are shared out among 100 archers, two for each.
        Entity* archer = field.archers[static_cast<size_t>(i) % field.archers.size()];
        field.battle.ActiveEntities.Spawn(
            "arrow", [&](Entity* arrow) { SetUpProjectile(arrow, from, velocity, std::nullopt, settings, archer); });
      }
      // One update before the clock starts keeps the first frame after the spawning out of the
      // result.
      field.battle.Time.Update();
      state.ResumeTiming();
      for (int frame = 0; frame < FRAMES; ++frame) field.battle.Time.Update();
      // Stops the clock before the block ends, so that destroying the battlefield is not timed. It
      // has to run again before the next iteration, which begins by pausing it.
      state.PauseTiming();
    }
    state.ResumeTiming();
  }
  // The inverted rate is the time per frame: if an iteration takes 8 ms, 16 frames make 2,000 per
  // second, which is shown as 0.5 ms.
  state.counters["frame"] =
      benchmark::Counter(FRAMES, benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
}
BENCHMARK(FrameWith200Projectiles);

void FreeShotsOf50Shooters(benchmark::State& state) {
  const Battlefield field;
  for (auto _ : state) {
    for (size_t i = 0; i < 50; ++i) {
      const auto* shooter = field.archers[i]->TryGetComponent<IProjectileSpawner>();
      // Without this the compiler could drop a test whose result nobody uses.
      benchmark::DoNotOptimize(ProjectileSpawnerUtils::CanHit(*shooter, field.archers[i + 50], field.battle.Physics));
    }
  }
}
BENCHMARK(FreeShotsOf50Shooters);

}  // namespace
}  // namespace game
