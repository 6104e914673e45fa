// Units that fight, for tests of whole battles. They also need the blueprints "blast" and "arrow", without components.
#pragma once

#include "schemas/abilities.pb.h"
#include "tests/simulation/navigation/skirmish.h"

namespace game {

// The names matter: Soldier refers to "attack" by its string, so renaming a clip here means
// changing it there too.
inline core::AnimationComponent Clips() {
  core::AnimationComponent clips;
  for (const char* name : {"idle", "move"}) *clips.add_animations() = Clip(name, 1);
  *clips.add_animations() = Clip("attack", 1, {Fixed::Half});
  return clips;
}

inline core::DamageComponent Blast(Fixed radius) {
  core::DamageComponent blast;
  *blast.mutable_sdamageradius() = ToStored(radius);
  return blast;
}

/// A unit that walks to its targets and explodes when it dies.
template <class Finder, class Weapon>
core::Entity Soldier(const std::string& kind, Weapon weapon) {
  // The weapon was passed by value, so these changes stay in this copy. Finder has to be named by
  // the caller, while Weapon follows from the argument.
  weapon.add_regularattackanimations("attack");
  *weapon.mutable_sdamagepersecond() = Levels({12});
  *weapon.mutable_scriticalhitchance() = Levels({Fixed(0.25)});
  core::NavigationAgentComponent legs;
  *legs.mutable_sspeed() = ToStored(3);
  core::DamageOnDeathComponent bomb;
  bomb.set_sexplosion("blast");
  *bomb.mutable_sdamagedata() = Blast(3);
  *bomb.mutable_spowerpercentage() = Levels({Fixed(0.25)});
  // The wishes name components by their strings. Wall has the first and each Soldier the second,
  // so soldiers can seek one another, but Turret has neither.
  return StoredEntity(kind, Health(60, Fixed(0.125)), Body(Fixed::Half), Clips(), core::FlockMemberComponent(), legs,
                      weapon, bomb, core::BioComponent(), core::UnitBrainComponent(),
                      Seeking<Finder>({Wish("NavigationBlockerComponent", 0), Wish("BioComponent", 1, 12)}, 4));
}

inline core::Entity Swordsman() {
  // This explosion belongs to the sword and has a radius of 1. The one at death, added by Soldier,
  // has a radius of 3.
  core::MeleeUnitComponent sword = Sword(1);
  sword.set_sexplosion("blast");
  *sword.mutable_sattack() = Blast(1);
  return Soldier<core::MeleeUnitTargetFinderComponent>("swordsman", sword);
}

template <class Weapon>
Weapon WithArrows(Weapon weapon) {
  // Works for bows and ballistas alike, because both messages have fields with these names. The
  // projectile and its explosion refer to the blueprints "arrow" and "blast".
  weapon.set_sprojectile("arrow");
  weapon.mutable_sprojectiledata()->set_sexplosion("blast");
  *weapon.mutable_sprojectiledata()->mutable_sexplosiondata() = Blast(1);
  *weapon.mutable_sprojectilegravity() = ToStored(8);
  weapon.set_burstsize(2);
  *weapon.mutable_sburstspreadanglex() = ToStored(8);
  return weapon;
}

inline core::Entity Archer() { return Soldier<core::RangedUnitTargetFinderComponent>("archer", WithArrows(Bow(12))); }

inline core::Entity Turret() {
  core::TurretComponent turret = WithArrows(Ballista(2, 24));
  *turret.mutable_srotationpivot() = ToStored(Fixed3(0, 3, 0));
  *turret.mutable_syawrotationspeed() = ToStored(90);
  *turret.mutable_spitchrotationspeed() = ToStored(45);
  *turret.mutable_scooldown() = ToStored(2);
  *turret.mutable_sdamagepersecond() = Levels({8});
  // It has no NavigationAgentComponent and so stays in place, seeking soldiers through their
  // BioComponent.
  return StoredEntity("turret", Health(200), Body(1), turret,
                      Seeking<core::TurretTargetFinderComponent>({Wish("BioComponent", 0)}));
}

inline core::Entity Rain() {
  core::AreaTargetterComponent area;
  *area.mutable_sradius() = Levels({6});
  area.set_faction(core::Opponent);
  core::DamageOnAreaComponent drops;
  *drops.mutable_sdelay() = ToStored(Fixed::Half);
  drops.mutable_sshots()->Add(4);
  *drops.mutable_spower() = Levels({5});
  // There is no health or body here. The PowerComponent frees it from the limits of the deployment
  // area.
  return StoredEntity("rain", area, drops, core::CleanupComponent(), core::PowerComponent());
}

// Its NavigationBlockerComponent is what the first wish of a Soldier looks for.
inline core::Entity Wall() {
  core::BoxColliderComponent stones;
  *stones.mutable_ssize() = ToStored(Fixed3(6, 8, 2));
  return StoredEntity("wall", Health(150), stones, core::NavigationBlockerComponent());
}

}  // namespace game
