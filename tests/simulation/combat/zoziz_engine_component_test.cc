#include "simulation/combat/zoziz_engine_component.h"

#include <gmock/gmock.h>

#include "tests/simulation/combat/bombardment.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::ThrowsMessage;

TEST(ZozizEngine, HitsFromWhereverItStands) {
  ZozizEngineComponent engine;
  engine.MergeFrom(Catapult());
  *engine.MutableStored()->mutable_strajectoryendheight() = ToStored(1);
  for (const auto& [from, to] : std::initializer_list<std::pair<Fixed3, Fixed3>>{
           {{0, 0, -10}, {0, 0, 10}},
           {{0, 0, 10}, {0, 0, 30}},
           {{20, 0, 5}, {30, 0, -9}},
           {{-7, 4, 24}, {-20, 4, 24}},
           {{-30, 0, -30}, {-10, 0, -25}},
       }) {
    const auto [angle, distance] = ZozizEngineComponent::CaculateAngleAndDistance(from, to);
    const auto [position, velocity] = engine.CalculateLaunchInfo(from, angle, distance);
    const Fixed2 direction = (to - from).XZ().Normalized();
    EXPECT_LT((position - from - Fixed3(direction.X * 3, 2, direction.Y * 3)).Magnitude(), Fixed(0.01));

    const Fixed flightTime = (distance - 3) / 16;
    const Fixed3 landing = TrajectoryUtils::GetPositionAtTime(position, velocity, engine.Gravity(), flightTime);
    EXPECT_LT((landing - to - Fixed3::Up).Magnitude(), Fixed(0.1)) << landing.ToString();
  }
}

TEST(ZozizEngine, PredictsItsShots) {
  Bombardment battle;
  battle.Place("soldier", &battle.Attackers, {0, 0, Fixed(16.5)});  // shots pass through allies
  Entity* target = battle.Place("soldier", &battle.Defenders, {0, 0, 18});
  ZozizEngineComponent engine;
  engine.MergeFrom(Catapult());
  const auto launch = engine.CalculateLaunchInfo({0, 0, -10}, 0, 28);
  const auto flight = ZozizEngineComponent::SimulateFlight(battle.Physics, battle.Attackers, launch.Position,
                                                           launch.Velocity, engine.Gravity());
  ASSERT_TRUE(flight.HitCollider);
  EXPECT_EQ(flight.HitCollider->Owner(), target);
  EXPECT_LT(Fixed::Abs((flight.HitPoint - GetPosition(target)).Magnitude() - 1), Fixed(0.1));
}

TEST(ZozizEngine, HurtsByTheTimeBetweenItsShots) {
  struct Case {
    const char* what;
    int32_t engines, level;
    Fixed cooldown, criticalHitChance, damage;
  };
  for (const auto& [what, engines, level, cooldown, criticalHitChance, damage] : std::initializer_list<Case>{
           {"alone", 1, 1, 3, 0, 60},
           {"a pair", 2, 1, 3, 0, 75},
           {"a critical hit", 1, 1, 3, 1, 120},
           {"the next level", 1, 2, 3, 0, 120},
           {"a volley in every frame", 1, 1, 0, 0, Fixed(2.5)},
       }) {
    core::ZozizEngineComponent stored = Catapult();
    *stored.mutable_saimgroupdata()->mutable_scooldown() = ToStored(cooldown);
    *stored.mutable_scriticalhitchance() = Levels({criticalHitChance});
    Bombardment battle(stored);
    Entity* catapult = nullptr;
    for (int32_t i = 0; i < engines; ++i) catapult = battle.PlaceCatapult({2 * i - 1, 0, -10}, level);
    Entity* target = battle.Place("soldier", &battle.Defenders, {0, 0, 20});
    battle.RunUntil(1);
    Bombardment::Aim(battle.GroupOf(catapult), GetPosition(target));
    while (GetHealth(target) == 1000 && battle.Time.CurrentTime() < 9) battle.Time.Update();
    EXPECT_EQ(GetHealth(target), 1000 - engines * damage) << what;
  }
}

TEST(ZozizEngine, FansItsStonesOut) {
  core::ZozizEngineComponent stored = Catapult();
  stored.set_projectilecount(3);
  *stored.mutable_sprojectilespreadangle() = ToStored(30);
  Bombardment battle(stored);
  Entity* catapult = battle.PlaceCatapult({0, 0, -10});
  battle.RunUntil(1);
  Bombardment::Aim(battle.GroupOf(catapult), {0, 0, 10});
  battle.Wait(1);
  std::vector<std::string> angles;
  for (const ProjectileComponent* stone : battle.Stones) {
    angles.push_back((Fixed2::SignedAngle(Fixed2::Up, stone->Velocity.XZ()) / Fixed::Deg2Rad).ToString("0"));
  }
  EXPECT_THAT(angles, ElementsAre("-15", "0", "15"));
}

TEST(ZozizEngine, KnowsWhatItsShotsHitSinceItsLastAim) {
  Bombardment battle;
  Entity* catapult = battle.PlaceCatapult({0, 0, -10});
  const Entity* soldier = battle.Place("soldier", &battle.Defenders, {0, 0, 10});
  const Entity* rock = battle.Place("rock", nullptr, {20, 0, -10});
  battle.RunUntil(1);
  const ZozizEngineComponent* engine = Bombardment::Engine(catapult);
  const auto aimAt = [&](const Entity* target) {
    StartAiming(battle.GroupOf(catapult));
    SetAim(battle.GroupOf(catapult), GetPosition(target));
    battle.Wait(Fixed(0.125));
    StopAiming(battle.GroupOf(catapult));
  };
  EXPECT_FALSE(engine->IsDamaging());
  aimAt(soldier);
  EXPECT_TRUE(engine->IsDamaging());

  battle.RunUntil(3);
  EXPECT_EQ(GetHealth(soldier), 940);
  EXPECT_TRUE(engine->IsDamaging());
  EXPECT_TRUE(engine->LastImpactPosition());

  battle.RunUntil(Fixed(4.5));
  aimAt(rock);
  battle.RunUntil(6);  // the second stone was already in the air
  EXPECT_EQ(GetHealth(soldier), 880);
  EXPECT_FALSE(engine->LastImpactPosition());
  EXPECT_TRUE(engine->IsDamaging());

  battle.RunUntil(9);
  EXPECT_TRUE(engine->LastImpactPosition());
  EXPECT_FALSE(engine->IsDamaging());
}

/// Counts the hits that an engine reports.
struct Hits {
  size_t count = 0;

  explicit Hits(const Entity* catapult) { Bombardment::Engine(catapult)->Impact.Add<&Hits::OnImpact>(this); }
  void OnImpact(IDamageDealer*, const ImpactData& impact) { count += impact.Targets.size(); }
};

TEST(ZozizEngine, StillHitsAfterItIsGone) {
  Bombardment battle;
  Entity* catapult = battle.PlaceCatapult({0, 0, -10});
  const Entity* target = battle.Place("soldier", &battle.Defenders, {0, 0, 10});
  Hits hits(catapult);
  battle.RunUntil(1);
  Bombardment::Aim(battle.GroupOf(catapult), GetPosition(target));
  battle.RunUntil(2);
  catapult->Dispose();
  battle.RunUntil(9);
  EXPECT_EQ(GetHealth(target), 940);
  EXPECT_EQ(hits.count, 1U);
}

TEST(ZozizEngine, SurvivesATargetNearerThanItsBarrelIsLong) {
  core::ZozizEngineComponent stored = Catapult();
  *stored.mutable_strajectoryoffset() = ToStored(Fixed3(0, 5, 3));
  *stored.mutable_strajectoryspeed() = ToStored(20);
  Bombardment battle(stored);
  // The group's minimum distance keeps the aim away from its centre, but not from the engine on the right.
  Entity* catapult = nullptr;
  for (const int32_t x : {-6, 0, 6}) catapult = battle.PlaceCatapult({x, 0, -20});
  battle.RunUntil(1);
  Bombardment::Aim(battle.GroupOf(catapult), {8, 0, -20});
  battle.RunUntil(9);
  ASSERT_EQ(battle.Stones.size(), 9U);
  EXPECT_LT(battle.Stones.back()->Velocity.SqrMagnitude(), 0);  // the square overflowed
}

TEST(ZozizEngine, NeedsAProjectile) {
  core::ZozizEngineComponent stored = Catapult();
  stored.clear_sprojectile();
  Bombardment battle(stored);
  Entity* catapult = battle.PlaceCatapult({0, 0, -10});
  battle.RunUntil(1);
  Bombardment::Aim(battle.GroupOf(catapult), {0, 0, 10});
  EXPECT_THAT([&] { battle.Wait(1); },
              ThrowsMessage<std::runtime_error>("[ZozizEngineComponent] No projectile specified for ZozizWeapon (0)"));
}

}  // namespace
}  // namespace game
