/*
 * Checks two components that deal damage without a weapon: one wounds the entity that carries it,
 * the other leaves an explosion behind when its carrier goes. The tests build a Battle from stored
 * entities, place some of them and read the battle's log or the health that remains. The clock
 * stands at 0.25 when they are placed and an update moves it by 0.125, which explains the times in
 * the logs.
 */
#include <gmock/gmock.h>

#include "simulation/combat/damage_on_death_component.h"
#include "simulation/combat/damage_owner_component.h"
#include "tests/simulation/battle.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::ThrowsMessage;

TEST(DamageOwner, HitsItsOwnerOnce) {
  core::DamageOwnerComponent fuse;
  *fuse.mutable_spower() = Levels({10, 40});
  *fuse.mutable_sarmorpiercing() = Levels({0, Fixed(0.25)});
  core::DamageOwnerComponent longFuse = fuse;
  *longFuse.mutable_sdelay() = ToStored(Fixed::Half);
  // At level 2 the bomb suffers 40 power with 0.25 piercing against 0.5 armour: 40 * (1 - 0.25) =
  // 30, so 100 falls to 70. The delay of 0.5 counts from 0.25 and ends at 0.75. The rock has no
  // health, so its fuse must burn down without a trace.
  Battle battle{StoredEntity("bomb", Health(100, Fixed::Half), longFuse), StoredEntity("rock", fuse)};
  const Entity* bomb = battle.Place("bomb", &battle.Attackers, {}, 2);
  const Entity* rock = battle.Place("rock", &battle.Attackers, {});
  // Drops what was logged while the entities were placed.
  battle.Log.clear();
  battle.RunUntil(3);
  EXPECT_THAT(battle.Log, ElementsAre("0.75 bomb 100 > 70"));
  EXPECT_FALSE(HasAtomicBehaviour(bomb));
  EXPECT_FALSE(HasAtomicBehaviour(rock));
}

core::DamageOnDeathComponent Bomb(const std::string& explosion, Fixed powerPercentage, Fixed criticalHitChance = 0) {
  core::DamageOnDeathComponent bomb;
  bomb.set_sexplosion(explosion);
  *bomb.mutable_sdamagedata()->mutable_sdamageradius() = ToStored(5);
  bomb.mutable_sdamagedata()->set_falloff(core::NoFalloff);
  *bomb.mutable_spowerpercentage() = Levels({powerPercentage});
  *bomb.mutable_sarmorpiercing() = Levels({Fixed(0.25)});
  *bomb.mutable_scriticalhitchance() = Levels({criticalHitChance});
  return bomb;
}

TEST(DamageOnDeath, LeavesAnExplosionOfHalfItsHealth) {
  struct Case {
    const char* explosion;
    Fixed criticalHitChance;
    Fixed health;  // of the tower beside it
    int draws;
  };
  core::GameConfig config;
  *config.mutable_scriticalhitmultiplier() = ToStored(2);
  // The power is half of the bomber's full 400, although it has no health left when it explodes.
  // Against 0.5 armour and 0.25 piercing, 200 * 0.75 = 150 is lost, or 300 with a critical hit. An
  // explosion that isn't among the stored entities is left out without an error.
  for (const Case& each : {Case{"blast", 0, 750, 1}, {"blast", 1, 600, 1}, {"missing", 1, 900, 0}}) {
    Battle battle(
        {StoredEntity("bomber", Health(400), Body(1), Bomb(each.explosion, Fixed::Half, each.criticalHitChance)),
         StoredEntity("tower", Health(900, Fixed::Half), Body(1)), StoredEntity("blast")},
        config, 7);
    Entity* bomber = battle.Place("bomber", &battle.Attackers, {10, 0, 0});
    const Entity* tower = battle.Place("tower", &battle.Defenders, {13, 0, 0});
    bomber->TryGetComponent<HealthComponent>()->Kill();
    battle.Time.Update();
    EXPECT_EQ(GetHealth(tower), each.health);
    // A fresh generator with the battle's seed shows how many numbers were drawn. A critical hit
    // chance of 0 still costs one draw, while a missing explosion costs none.
    RNG random(7);
    for (int draw = 0; draw < each.draws; ++draw) random.Value();
    EXPECT_EQ(battle.Random.Value(), random.Value());
  }
}

TEST(DamageOnDeath, NewOnesReplaceOlderOnes) {
  Battle battle{StoredEntity("unit", Body(1), Bomb("old", 1)), StoredEntity("old"), StoredEntity("new")};
  Entity* unit = battle.Place("unit", &battle.Attackers, {});
  // An update between the two additions lets the older component settle in before the newer one
  // arrives.
  battle.Time.Update();
  unit->AddComponent<DamageOnDeathComponent>([](auto* bomb) { bomb->MergeFrom(Bomb("new", 1)); });
  battle.Time.Update();
  battle.Log.clear();
  unit->Dispose();
  // No update follows Dispose, so the explosion appears within the call. The unit needs no health
  // for that.
  EXPECT_THAT(battle.Log, ElementsAre("0.5 unit leaves", "0.5 new appears"));
}

TEST(DamageOnDeath, NeedsAnExplosion) {
  Battle battle{StoredEntity("unit", Bomb("", 1))};
  Entity* unit = battle.Place("unit", &battle.Attackers, {});
  // The error comes out of Dispose itself, not out of a later update.
  EXPECT_THAT([&] { unit->Dispose(); },
              ThrowsMessage<std::runtime_error>("[DamageOnDeathComponent] No explosion specified for (0)"));
}

}  // namespace
}  // namespace game
