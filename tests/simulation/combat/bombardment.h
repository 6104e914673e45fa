// A battle with siege engines.
#pragma once

#include "simulation/combat/aim_group_component.h"
#include "simulation/combat/projectile_component.h"
#include "simulation/combat/zoziz_engine_component.h"
#include "tests/simulation/battle.h"

namespace game {

/// Throws a stone every 3 seconds, over distances from 8 to 32.
inline core::ZozizEngineComponent Catapult() {
  // Lists such as the damage per second hold a value for each level: 20 at level 1, 40 at level 2.
  core::ZozizEngineComponent catapult;
  core::AimGroupComponent* group = catapult.mutable_saimgroupdata();
  group->set_sgroupmask(1);
  *group->mutable_scooldown() = ToStored(3);
  *group->mutable_smindistance() = ToStored(8);
  *group->mutable_smaxdistance() = ToStored(32);
  catapult.set_sprojectile("stone");
  core::ProjectileComponent* stone = catapult.mutable_sprojectiledata();
  stone->set_sexplosion("blast");
  *stone->mutable_smaxflighttime() = ToStored(9);
  *stone->mutable_sexplosiondata()->mutable_sdamageradius() = ToStored(1);
  // Without falloff, whoever stands within the radius of 1 takes the full power, so it doesn't
  // matter how far from the centre he is.
  stone->mutable_sexplosiondata()->set_falloff(core::NoFalloff);
  *catapult.mutable_sdamagepersecond() = Levels({20, 40});
  *catapult.mutable_sarmorpiercing() = Levels({Fixed::Half});
  *catapult.mutable_strajectoryoffset() = ToStored(Fixed3(0, 2, 3));
  *catapult.mutable_strajectoryheight() = ToStored(8);
  *catapult.mutable_strajectoryspeed() = ToStored(16);
  return catapult;
}

/// The engines have a radius of 1, and pair up if the gap between them is at most 4.
struct Bombardment : Battle {
  // The pointers lead to components of the stone entities, which the fixture doesn't own.
  std::vector<const ProjectileComponent*> Stones;  // in launch order

  // The soldier's armour of one half equals the piercing of the default catapult, which cancels
  // it: 1 - (0.5 - 0.5) leaves the full power.
  explicit Bombardment(const core::ZozizEngineComponent& catapult = Catapult())
      : Battle(
            {StoredEntity("catapult", Body(1), catapult),
             StoredEntity("soldier", Health(1000, Fixed::Half), Body(1), core::MeleeUnitComponent()),
             StoredEntity("rock", core::EnvironmentComponent(), Body(1)), StoredEntity("stone"), StoredEntity("blast")},
            Rules()) {
    // In the body, Stones already exists. The handler keeps this pointer, so the fixture has to
    // stay where it was built.
    ActiveEntities.EntityAdded.Add<&Bombardment::OnEntityAdded>(this);
  }

  Entity* PlaceCatapult(const Fixed3& position, int32_t level = 1) {
    return Place("catapult", &Attackers, position, level);
  }
  // RunUntil takes a point in time, so the span is added to the current one.
  void Wait(Fixed time) { RunUntil(Time.CurrentTime() + time); }

  static ZozizEngineComponent* Engine(const Entity* catapult) {
    return catapult->TryGetComponent<ZozizEngineComponent>();
  }
  // The engine must have its group by now; the siege test lets a second pass before it asks.
  Entity* GroupOf(const Entity* catapult) const { return ActiveEntities.Get(Engine(catapult)->AimGroupID()); }
  // Makes a whole aiming gesture at once: the target is set between start and stop.
  static void Aim(Entity* group, const Fixed3& target) {
    StartAiming(group);
    SetAim(group, target);
    StopAiming(group);
  }

 private:
  // Other entities join as well, so those without a projectile component are passed over.
  void OnEntityAdded(IReadOnlyEntitySet*, Entity* entity) {
    if (const auto* stone = entity->TryGetComponent<ProjectileComponent>()) Stones.push_back(stone);
  }

  // Static, because it provides an argument for the Battle base before this object's own members
  // exist. With a radius of 1, engines whose centres are 6 apart still pair up, as the gap is 4.
  static core::GameConfig Rules() {
    core::GameConfig config;
    *config.mutable_smaxpairdistance() = ToStored(4);
    *config.mutable_szozizenginegroupdamagebonus() = ToStored(Fixed(0.25));
    *config.mutable_scriticalhitmultiplier() = ToStored(2);
    return config;
  }
};

}  // namespace game
