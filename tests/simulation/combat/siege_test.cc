/*
 * Lets two armies fight with a fixed seed and reduces the course of the battle to one number,
 * which is compared with a known one. The script is part of the result: changing a position, a
 * waiting time or the order of placement changes the expected value too.
 */
#include <gmock/gmock.h>

#include "simulation/math/fixed_hash.h"
#include "tests/simulation/combat/bombardment.h"
#include "tests/simulation/soldiers.h"

namespace game {
namespace {

/// Half a minute with every kind of weapon. The hash changes if any number, random draw or order of events changes.
TEST(Siege, TakesTheSameCourseEverywhere) {
  core::GameConfig rules;
  *rules.mutable_smaxpairdistance() = ToStored(4);
  *rules.mutable_szozizenginegroupdamagebonus() = ToStored(Fixed(0.25));
  *rules.mutable_scriticalhitmultiplier() = ToStored(2);
  // The last three are bare entities that the weapons spawn by name, so the names must match those
  // in their settings.
  Battle battle({Swordsman(), Archer(), Turret(), StoredEntity("catapult", Health(100), Body(1), Catapult()), Rain(),
                 Wall(), StoredEntity("blast"), StoredEntity("arrow"), StoredEntity("stone")},
                rules, 7);
  for (const int32_t x : {-9, -3, 3}) battle.Place("wall", &battle.Defenders, {x, 0, 0});
  battle.Place("turret", &battle.Defenders, {0, 0, 6});
  for (const int32_t x : {-6, 0, 6}) {
    battle.Place("archer", &battle.Defenders, {x, 0, 3});
    battle.Place("archer", &battle.Attackers, {x, 0, -14});
    battle.Place("swordsman", &battle.Attackers, {x, 0, -10});
    battle.Place("swordsman", &battle.Defenders, {x, 0, -4});
  }
  // These two stand 4 apart, which leaves a gap of 2 between them, so they pair up. Aiming through
  // the first is therefore enough for both.
  Entity* catapult = battle.Place("catapult", &battle.Attackers, {-2, 0, -24});
  battle.Place("catapult", &battle.Attackers, {2, 0, -24});
  // Gives the engines time to form their group before its id is used. The target is about 24 away,
  // within their range of 8 to 32.
  battle.RunUntil(1);
  Bombardment::Aim(battle.ActiveEntities.Get(Bombardment::Engine(catapult)->AimGroupID()), {-3, 0, 0});
  battle.RunUntil(8);
  battle.Place("rain", &battle.Attackers, {0, 0, 4});
  battle.RunUntil(30);

  FixedHash hash;
  // The log covers what happened and in which order, the positions cover where the survivors ended
  // up, and the next random number shows whether as many were drawn as before.
  for (const std::string& event : battle.Log) hash.Add(event);
  for (const Entity* survivor : battle.ActiveEntities) hash.Add(GetPosition(survivor));
  hash.Add(battle.Random.Value());
  EXPECT_EQ(hash.Value(), 3941054818340871227U);
}

}  // namespace
}  // namespace game
