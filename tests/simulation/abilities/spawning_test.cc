#include <gmock/gmock.h>

#include "schemas/match_result.pb.h"
#include "simulation/abilities/entity_spawner_component.h"
#include "simulation/abilities/replacing_components.h"
#include "simulation/abilities/status_effects.h"
#include "simulation/entities/entity_extensions.h"
#include "simulation/match/faction.h"
#include "simulation/physics/transform_component.h"
#include "tests/components.h"
#include "tests/simulation/abilities/unit_in_match.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

core::EntitySpawnerComponent Waves(const std::vector<std::optional<Fixed>>& times) {
  core::EntitySpawnerComponent stored;
  for (const auto& time : times) {
    auto* wave = stored.add_waves();
    if (time) *wave->mutable_stime() = ToStored(*time);
    wave->add_unitspawns()->set_sunitid("unit");
  }
  return stored;
}

TEST(EntitySpawner, SendsEachWaveAtItsTimeAfterTheOneBefore) {
  struct Case {
    std::vector<std::optional<Fixed>> waves;
    bool repeatLast;
    std::vector<Fixed> spawnTimes;  // up to time 10
  };
  const Case cases[] = {
      {{}, false, {}},
      {{5, 3}, false, {6, 9}},
      {{Fixed(0.25), 3}, true, {Fixed(1.25), Fixed(4.25), Fixed(7.25)}},
      {{0, 0, 0}, false, {1, Fixed(1.5), 2}},  // at most one wave a frame
      {{std::nullopt}, false, {1 + Fixed::SmallNumber}},
  };
  for (const Case& each : cases) {
    UnitInMatch match;
    core::EntitySpawnerComponent stored = Waves(each.waves);
    stored.set_repeatlastwave(each.repeatLast);
    match.Add<EntitySpawnerComponent>(stored);
    match.RunUntil(10);
    EXPECT_EQ(match.spawnTimes, each.spawnTimes);
    EXPECT_EQ(HasAtomicBehaviour(&match.unit), each.repeatLast);
    EXPECT_EQ(match.unit.HasComponent<TransformComponent>(), !each.waves.empty());
  }
}

TEST(EntitySpawner, PlacesItsUnitsOnTheGround) {
  UnitInMatch match;
  SetTransform(&match.unit, {10, 3, 10}, {0, Fixed::PiOver2, 0}, Fixed3::One * 2);
  SetRuntimeLevel(&match.unit, 4);
  core::EntitySpawnerComponent stored;
  *stored.mutable_sspawnoffset() = ToStored(Fixed3(0, 5, 2));
  auto* wave = stored.add_waves();
  wave->add_unitspawns()->set_sunitid("own");
  wave->add_unitspawns();
  auto* higher = wave->add_unitspawns();
  higher->set_sunitid("higher");
  higher->set_level(7);
  match.Add<EntitySpawnerComponent>(stored);
  match.timeline.Update();
  ASSERT_EQ(match.spawned.size(), 2);
  const Entity* own = match.spawned[0].get();
  EXPECT_LT((GetPosition(own) - Fixed3(14, 0, 10)).Magnitude(), Fixed::SmallNumber);
  EXPECT_EQ(GetScale(own), Fixed3::One * 2);
  EXPECT_EQ(GetRuntimeLevel(own), 4);
  EXPECT_EQ(GetRuntimeLevel(match.spawned[1].get()), 7);
}

TEST(EntitySpawner, StopsWhenTheMatchEnds) {
  UnitInMatch match;
  auto* spawner = match.Add<EntitySpawnerComponent>(Waves({Fixed(0.75)}));
  match.timeline.Update();
  spawner->GameEnded({});
  match.RunUntil(9);
  EXPECT_THAT(match.spawnTimes, IsEmpty());
  EXPECT_FALSE(match.unit.HasComponent<EntitySpawnerComponent>());
}

TEST(ReplacingComponents, PassOnPlaceAndSideAndLevel) {
  Faction faction(1, false);
  core::SpawnOnDeathComponent wreck;
  wreck.set_sentity("wreck");
  core::ResurrectingComponent resurrection;
  resurrection.set_sentity("zombie");
  *resurrection.mutable_stime() = ToStored(Fixed(1.25));
  UnitInMatch match;
  SetTransform(&match.unit, {4, 1, 7}, {0, 1, 0}, Fixed3::One * 2);
  SetFaction(&match.unit, &faction);
  SetRuntimeLevel(&match.unit, 3);
  match.Add<SpawnOnDeathComponent>(wreck);
  match.Add<ResurrectingComponent>(resurrection);
  Entity other("other");
  match.scene.Register(&other);
  match.scene.Unregister(&other);
  match.RunUntil(9);
  EXPECT_THAT(match.spawnTimes, ElementsAre(Fixed(2.25), Fixed(2.25)));
  EXPECT_FALSE(match.scene.Contains(&match.unit));
  for (const auto& spawned : match.spawned) {
    EXPECT_EQ(GetPosition(spawned.get()), Fixed3(4, 1, 7));
    EXPECT_EQ(GetScale(spawned.get()), Fixed3::One * 2);
    EXPECT_NE(GetRotation(spawned.get()), Fixed3::Zero);
    EXPECT_EQ(GetFaction(spawned.get()), &faction);
    EXPECT_EQ(GetRuntimeLevel(spawned.get()), 3);
  }
}

TEST(Resurrecting, ChangesTheComponentsOfTheNewEntity) {
  struct Resurrection final : SpawnMethod {
    // The spawned entity has two StunnedComponents.
    Entity entity{StoredEntity("zombie", core::StunnedComponent(), core::StunnedComponent())};
    Entity* Spawn(const std::string&, const SpawnInitializer& initialize) override {
      initialize(&entity);
      return &entity;
    }
    Entity* SpawnEmpty(const SpawnInitializer&) override { return nullptr; }
  } resurrection;
  UnitInMatch match;
  core::ResurrectingComponent stored;
  stored.set_sentity("zombie");
  for (const char* name : {"", "Game.Core.BaseStatusEffect", "Game.Core.NoSuchComponent"}) {
    stored.add_scomponentstoremove(name);
  }
  AnyUtils::Set(stored.add_scomponentstoadd(), core::SlowedComponent());
  AnyUtils::Set(stored.add_scomponentstoadd(), core::ResurrectedComponent());
  match.Add<ResurrectingComponent>(stored)->SetSpawner(&resurrection);
  match.timeline.Update();
  EXPECT_TRUE(IsResurrected(&resurrection.entity));
  std::vector<std::pair<std::string_view, Entity*>> effects;
  for (const auto* effect : resurrection.entity.GetComponents<BaseStatusEffect>()) {
    effects.emplace_back(effect->Type().name, effect->SourceEntity());
  }
  EXPECT_THAT(effects, ElementsAre(std::pair("Game.Core.StunnedComponent", nullptr),
                                   std::pair("Game.Core.SlowedComponent", &match.unit)));
}

}  // namespace
}  // namespace game
