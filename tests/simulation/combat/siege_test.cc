#include "schemas/abilities.pb.h"
#include "tests/hash.h"
#include "tests/simulation/combat/bombardment.h"
#include "tests/simulation/navigation/skirmish.h"

namespace game {
namespace {

core::AnimationComponent Clips() {
  core::AnimationComponent clips;
  for (const char* name : {"idle", "move"}) *clips.add_animations() = Clip(name, 1);
  *clips.add_animations() = Clip("attack", 1, {Fixed::Half});
  return clips;
}

core::DamageComponent Blast(Fixed radius) {
  core::DamageComponent blast;
  *blast.mutable_sdamageradius() = ToStored(radius);
  return blast;
}

/// Walks up to its targets, and explodes when it dies.
template <class Finder, class Weapon>
core::Entity Soldier(const std::string& kind, Weapon weapon) {
  weapon.add_regularattackanimations("attack");
  *weapon.mutable_sdamagepersecond() = Levels({12});
  *weapon.mutable_scriticalhitchance() = Levels({Fixed(0.25)});
  core::NavigationAgentComponent legs;
  *legs.mutable_sspeed() = ToStored(3);
  core::DamageOnDeathComponent bomb;
  bomb.set_sexplosion("blast");
  *bomb.mutable_sdamagedata() = Blast(3);
  *bomb.mutable_spowerpercentage() = Levels({Fixed(0.25)});
  return StoredEntity(kind, Health(60, Fixed(0.125)), Body(Fixed::Half), Clips(), core::FlockMemberComponent(), legs,
                      weapon, bomb, core::BioComponent(), core::UnitBrainComponent(),
                      Seeking<Finder>({Wish("NavigationBlockerComponent", 0), Wish("BioComponent", 1, 12)}, 4));
}

core::Entity Swordsman() {
  core::MeleeUnitComponent sword = Sword(1);
  sword.set_sexplosion("blast");
  *sword.mutable_sattack() = Blast(1);
  return Soldier<core::MeleeUnitTargetFinderComponent>("swordsman", sword);
}

template <class Weapon>
Weapon WithArrows(Weapon weapon) {
  weapon.set_sprojectile("arrow");
  weapon.mutable_sprojectiledata()->set_sexplosion("blast");
  *weapon.mutable_sprojectiledata()->mutable_sexplosiondata() = Blast(1);
  *weapon.mutable_sprojectilegravity() = ToStored(8);
  weapon.set_burstsize(2);
  *weapon.mutable_sburstspreadanglex() = ToStored(8);
  return weapon;
}

core::Entity Turret() {
  core::TurretComponent turret = WithArrows(Ballista(2, 24));
  *turret.mutable_srotationpivot() = ToStored(Fixed3(0, 3, 0));
  *turret.mutable_syawrotationspeed() = ToStored(90);
  *turret.mutable_spitchrotationspeed() = ToStored(45);
  *turret.mutable_scooldown() = ToStored(2);
  *turret.mutable_sdamagepersecond() = Levels({8});
  return StoredEntity("turret", Health(200), Body(1), turret,
                      Seeking<core::TurretTargetFinderComponent>({Wish("BioComponent", 0)}));
}

core::Entity Rain() {
  core::AreaTargetterComponent area;
  *area.mutable_sradius() = Levels({6});
  area.set_faction(core::Opponent);
  core::DamageOnAreaComponent drops;
  *drops.mutable_sdelay() = ToStored(Fixed::Half);
  drops.mutable_sshots()->Add(4);
  *drops.mutable_spower() = Levels({5});
  return StoredEntity("rain", area, drops, core::CleanupComponent(), core::PowerComponent());
}

core::Entity Wall() {
  core::BoxColliderComponent stones;
  *stones.mutable_ssize() = ToStored(Fixed3(6, 8, 2));
  return StoredEntity("wall", Health(150), stones, core::NavigationBlockerComponent());
}

/// Everything that fights, for half a minute. Whoever changes a single number, draw or order of it sees it here.
TEST(Siege, TakesTheSameCourseEverywhere) {
  core::GameConfig rules;
  *rules.mutable_smaxpairdistance() = ToStored(4);
  *rules.mutable_szozizenginegroupdamagebonus() = ToStored(Fixed(0.25));
  *rules.mutable_scriticalhitmultiplier() = ToStored(2);
  Battle battle({Swordsman(), Soldier<core::RangedUnitTargetFinderComponent>("archer", WithArrows(Bow(12))), Turret(),
                 StoredEntity("catapult", Health(100), Body(1), Catapult()), Rain(), Wall(), StoredEntity("blast"),
                 StoredEntity("arrow"), StoredEntity("stone")},
                rules, 7);
  for (const int32_t x : {-9, -3, 3}) battle.Place("wall", &battle.Defenders, {x, 0, 0});
  battle.Place("turret", &battle.Defenders, {0, 0, 6});
  for (const int32_t x : {-6, 0, 6}) {
    battle.Place("archer", &battle.Defenders, {x, 0, 3});
    battle.Place("archer", &battle.Attackers, {x, 0, -14});
    battle.Place("swordsman", &battle.Attackers, {x, 0, -10});
    battle.Place("swordsman", &battle.Defenders, {x, 0, -4});
  }
  Entity* catapult = battle.Place("catapult", &battle.Attackers, {-2, 0, -24});
  battle.Place("catapult", &battle.Attackers, {2, 0, -24});
  battle.RunUntil(1);
  Bombardment::Aim(battle.ActiveEntities.Get(Bombardment::Engine(catapult)->AimGroupID()), {-3, 0, 0});
  battle.RunUntil(8);
  battle.Place("rain", &battle.Attackers, {0, 0, 4});
  battle.RunUntil(30);

  Hash hash;
  for (const std::string& event : battle.Log) hash.Add(event);
  for (const Entity* survivor : battle.ActiveEntities) hash.Add(GetPosition(survivor));
  hash.Add(battle.Random.Value());
  EXPECT_EQ(hash.Value(), 3941054818340871227U);
}

}  // namespace
}  // namespace game
