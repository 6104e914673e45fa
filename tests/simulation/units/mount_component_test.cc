#include "simulation/units/mount_component.h"

#include <gmock/gmock.h>

#include "simulation/entities/entity_library.h"
#include "tests/simulation/battle.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::ThrowsMessage;

core::MountComponent Carrying(const std::string& rider, int32_t level = 0) {
  core::MountComponent mount;
  mount.set_sentitytomount(rider);
  mount.set_mountedentitylevel(level);
  *mount.mutable_soffset() = ToStored(Fixed3(0, 2, 1));
  return mount;
}

const Entity* FindRider(const Battle& battle) {
  for (const Entity* entity : battle.ActiveEntities) {
    if (IsMounted(entity)) return entity;
  }
  return nullptr;
}

TEST(Mount, BringsItsRider) {
  for (const auto& [level, riderLevel] : {std::pair{0, 4}, {-3, 4}, {2, 2}}) {
    Battle battle{StoredEntity("horse", Carrying("rider", level)), StoredEntity("rider")};
    Entity* horse = battle.Place("horse", &battle.Attackers, {10, 0, 5}, 4);
    SetRotation(horse, {0, Fixed::PiOver2, 0});
    battle.RunUntil(1);
    EXPECT_THAT(battle.Log, ElementsAre("0.25 horse appears", "0.25 rider appears"));
    const Entity* rider = FindRider(battle);
    ASSERT_TRUE(rider);
    EXPECT_EQ(rider->TryGetComponent<MountedComponent>()->Mount, horse->TryGetComponent<MountComponent>());
    EXPECT_LT((GetPosition(rider) - Fixed3(11, 2, 5)).Magnitude(), Fixed::SmallNumber);
    EXPECT_LT((GetForward(rider) - GetForward(horse)).Magnitude(), Fixed::SmallNumber);
    EXPECT_EQ(GetFaction(rider), &battle.Attackers);
    EXPECT_EQ(GetRuntimeLevel(rider), riderLevel);
  }
}

TEST(Mount, TakesItsRiderAlongInDeathOnly) {
  struct Case {
    core::Entity rider;
    void (*end)(Entity* horse);
    std::vector<std::string> log;
  };
  const auto dies = [](Entity* horse) { horse->TryGetComponent<HealthComponent>()->Kill(); };
  const auto isHurt = [](Entity* horse) { horse->TryGetComponent<HealthComponent>()->SetHealth(1); };
  const auto disappears = [](Entity* horse) { horse->Dispose(); };
  for (const auto& [rider, end, log] : std::initializer_list<Case>{
           {StoredEntity("knight", Health(9)),
            dies,
            {"1 horse 5 > 0", "1 horse leaves", "1 knight 9 > 0", "1 knight leaves"}},
           {StoredEntity("flag"), dies, {"1 horse 5 > 0", "1 horse leaves", "1 flag leaves"}},
           {StoredEntity("knight", Health(9)), isHurt, {"1 horse 5 > 1"}},
           {StoredEntity("flag"), disappears, {"1 horse leaves"}},
       }) {
    Battle battle{StoredEntity("horse", Health(5), Carrying(rider.uid())), rider};
    Entity* horse = battle.Place("horse", &battle.Attackers, {});
    battle.RunUntil(1);
    battle.Log.clear();
    end(horse);
    EXPECT_EQ(battle.Log, log);
  }
}

TEST(Mount, NeedsARider) {
  Battle battle{StoredEntity("horse", Carrying(""))};
  battle.Place("horse", &battle.Attackers, {});
  EXPECT_THAT(
      [&] { battle.Time.Update(); },
      ThrowsMessage<std::runtime_error>("[MountComponent] No entity to spawn specified for MountComponent on (0)"));
}

TEST(Mount, CantRideItself) {
  core::EntityLibrary stored;
  *stored.add_sentities() = StoredEntity("knight", Carrying("pony"));
  *stored.add_sentities() = StoredEntity("horse", Carrying("knight"));
  EXPECT_NO_THROW(EntityLibrary{stored});
  *stored.add_sentities() = StoredEntity("pony", InstanceOf("horse"));
  EXPECT_THAT([&] { EntityLibrary{stored}; },
              ThrowsMessage<std::runtime_error>(HasSubstr("spawns itself without end")));
}

}  // namespace
}  // namespace game
