/*
 * Lets one attacker use a weapon on one target and checks when it hits, for how much, and what
 * stops it. `Duel` builds the battle, `Begin` schedules the attack that the weapon creates, and
 * `Wait` runs time on. Clips hit halfway through their second, so an attack begun at 0.25 takes
 * effect at 0.75. Results are read from the battle's log, from the entities' components or, for
 * projectiles, from `Arrows`, which listens for new entities.
 */
#include <gmock/gmock.h>

#include "simulation/abilities/ability_units.h"
#include "simulation/abilities/status_effects.h"
#include "simulation/combat/projectile_component.h"
#include "simulation/combat/ranged_unit_component.h"
#include "simulation/combat/trajectory_utils.h"
#include "tests/simulation/battle.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// Clips that last a second and hit in the middle.
core::AnimationComponent AttackClips() {
  core::AnimationComponent clips;
  for (const char* name : {"attack", "critical", ""}) *clips.add_animations() = Clip(name, 1, {Fixed::Half});
  return clips;
}

// Damage is given per second and the clip lasts one, so a level 2 hit takes 20. It is dealt
// through an explosion, the "blow" that `Duel` has to have in its library.
core::MeleeUnitComponent Blade(Fixed criticalHitChance = 0) {
  core::MeleeUnitComponent sword;
  sword.add_regularattackanimations("attack");
  sword.add_criticalattackanimations("critical");
  *sword.mutable_sdamagepersecond() = Levels({10, 20});
  *sword.mutable_scriticalhitchance() = Levels({criticalHitChance});
  sword.set_sexplosion("blow");
  *sword.mutable_sattack()->mutable_sdamageradius() = ToStored(Fixed::Half);
  sword.mutable_sattack()->set_falloff(core::NoFalloff);
  return sword;
}

core::RangedUnitComponent Bow(core::RangedUnitComponent::SpreadType spread = core::RangedUnitComponent::Linear) {
  core::RangedUnitComponent bow;
  bow.add_regularattackanimations("attack");
  *bow.mutable_sdamagepersecond() = Levels({10, 30});
  bow.set_sprojectile("arrow");
  bow.mutable_sprojectiledata()->set_sexplosion("blow");
  *bow.mutable_sprojectiledata()->mutable_smaxflighttime() = ToStored(5);
  // Three shots share the damage of an attack, 30 / 3 = 10 each at level 2. The interval of 0.25 s
  // puts them at 0.75, 1 and 1.25.
  bow.set_burstsize(3);
  *bow.mutable_sburstinterval() = ToStored(Fixed(0.25));
  bow.set_burstspreadtype(spread);
  *bow.mutable_sburstspreadanglex() = ToStored(90);
  *bow.mutable_sprojectileoffset() = ToStored(Fixed3(0, 1, 2));
  *bow.mutable_sprojectilespeed() = ToStored(10);
  return bow;
}

core::SlowedComponent Slowness() {
  core::SlowedComponent slowness;
  *slowness.mutable_sduration() = Levels({5});
  return slowness;
}

/// A level 2 attacker without a brain: the test starts its attacks.
struct Duel {
  // Has to be declared before the two pointers, since their initialisers place entities in it.
  Battle battle;
  Entity* attacker;
  // At (3, 0, 4) it is 5 units away in the direction (0.6, 0, 0.8), which keeps the expected
  // numbers short.
  Entity* target;

  template <class... Weapon>
  explicit Duel(const Weapon&... weapon)
      : battle(
            {StoredEntity("attacker", AttackClips(), weapon...), StoredEntity("target", Health(1000), Body(1)),
             StoredEntity("blow"), StoredEntity("arrow"), StoredEntity("gift", core::UnluckyComponent(), Slowness())},
            [] {
              // Critical hits count double: 40 instead of 20 for a level 2 `Blade`.
              core::GameConfig config;
              *config.mutable_scriticalhitmultiplier() = ToStored(2);
              return config;
            }()),
        attacker(battle.Place("attacker", &battle.Attackers, {0, 0, 0}, 2)),
        target(battle.Place("target", &battle.Defenders, {3, 0, 4})) {
    // Drops the entries of the two placements, so that logs start with the attack.
    battle.Log.clear();
  }

  // Looks for the interface, so it finds whichever weapon the test has passed in.
  IAttackComponent* Weapon() const { return attacker->TryGetComponent<IAttackComponent>(); }
  /// The attack begins with the next frame and is over in a second.
  void Begin(Entity* whom) { battle.Time.Record(battle.Time.CurrentTime(), Weapon()->CreateAttack(whom).Execute); }
  void Wait(Fixed time) { battle.RunUntil(battle.Time.CurrentTime() + time); }
};

TEST(Attacks, MeleeHitsInTheMiddleOfItsClip) {
  Duel duel(Blade());
  duel.Begin(duel.target);
  duel.Wait(1);
  EXPECT_THAT(duel.battle.Log, ElementsAre("0.75 blow appears", "0.75 target 1000 > 980", "0.75 blow leaves"));
  // The attacker has turned to its target: 4 / 5 = 0.8.
  EXPECT_EQ(GetForward(duel.attacker).Z.ToString("0.#"), "0.8");
}

// Even with a chance of 1 the first hit is a regular one, because each attack settles the kind of
// the next. Hence 1000 - 20 = 980, and then 40 less each time.
TEST(Attacks, DecideOneAheadWhetherTheyAreCritical) {
  Duel duel(Blade(1));
  for (const Fixed expected : {980, 940, 900}) {
    duel.Begin(duel.target);
    duel.Wait(1);
    EXPECT_EQ(GetHealth(duel.target), expected);
  }
}

TEST(Attacks, DontHitAfterAnInterruptionOrWithoutATarget) {
  Duel interrupted(Blade());
  interrupted.Begin(interrupted.target);
  interrupted.Wait(Fixed(0.25));
  // Comes 0.25 s into the attack, before the hit at 0.5 s, so no "blow" may appear.
  interrupted.Weapon()->Interrupt();
  interrupted.Wait(1);
  EXPECT_THAT(interrupted.battle.Log, IsEmpty());

  Duel late(Blade());
  Duel aiming(Bow());
  for (Duel* duel : {&late, &aiming}) {
    duel->Begin(duel->target);
    duel->Wait(Fixed(0.25));
    // The target goes while the clip still runs. The trigger fires later, but must produce neither
    // a blow nor an arrow.
    duel->target->Dispose();
    duel->Wait(1);
    EXPECT_THAT(duel->battle.Log, ElementsAre("0.5 target leaves"));
  }
}

TEST(Attacks, NeedAClip) {
  core::MeleeUnitComponent unarmed;
  // A default component names no clips, and that already fails when the attack is created, not
  // when it is executed.
  EXPECT_THROW(Duel(unarmed).Weapon()->CreateAttack(nullptr), std::runtime_error);
}

/// Records the launch time and velocity of each arrow.
struct Arrows {
  std::vector<std::string> times;
  std::vector<Fixed3> velocities;

  // Registers its own address, so it must stay where it is, and it has to exist before the first
  // shot to record it.
  explicit Arrows(Duel* duel) : time_(&duel->battle.Time) {
    duel->battle.ActiveEntities.EntityAdded.Add<&Arrows::OnEntityAdded>(this);
  }
  void OnEntityAdded(IReadOnlyEntitySet*, Entity* entity) {
    auto* arrow = entity->TryGetComponent<ProjectileComponent>();
    if (!arrow) return;
    times.push_back(time_->CurrentTime().ToString());
    // Read while the arrow is being added, so the velocity and power must have been set before
    // that.
    velocities.push_back(arrow->Velocity);
    EXPECT_EQ(arrow->DamagePower, 10);  // a third of the unit's damage per second
  }

 private:
  const Timeline* time_;
};

TEST(Attacks, RangedUnitsShootBursts) {
  Duel duel(Bow());
  Arrows arrows(&duel);
  duel.Begin(duel.target);
  duel.Wait(2);
  EXPECT_THAT(arrows.times, ElementsAre("0.75", "1", "1.25"));
  std::vector<std::string> angles;
  for (const Fixed3& velocity : arrows.velocities) {
    // Measured on the ground from the direction of the target. Dividing by `Deg2Rad` gives
    // degrees, and rounding to whole ones below hides the errors of fixed-point maths.
    const Fixed angle = Fixed2::SignedAngle(Fixed2(3, 4), velocity.XZ()) / Fixed::Deg2Rad;
    angles.push_back(angle.ToString("0"));
  }
  // A linear spread of 90 degrees is centred on the target: three shots at -45, 0 and 45.
  EXPECT_THAT(angles, ElementsAre("-45", "0", "45"));
}

TEST(Attacks, ShotsGetTheirPlaceBeforeTheirLevel) {
  Duel duel(Bow());
  duel.Begin(duel.target);
  // Stops at 0.875, between the first shot at 0.75 and the second at 1, so the newest entity is
  // the first arrow.
  duel.Wait(Fixed(0.625));
  const Entity* arrow = duel.battle.ActiveEntities.Members().back();
  std::vector<std::string_view> order;
  for (const Component* component : arrow->GetComponents<Component>()) order.push_back(component->Type().name);
  // Components are listed in the order they were added, so the arrow has its position before a
  // level is applied, and both before it becomes a projectile.
  EXPECT_THAT(order, ElementsAre("Game.Core.CloneComponent", "Game.Core.TransformComponent", "Game.Core.LevelComponent",
                                 "Game.Core.ProjectileComponent"));
  EXPECT_EQ(GetRuntimeLevel(arrow), 2);
}

TEST(Attacks, IgnoreTheTriggersOfAClipWithoutAName) {
  core::RangedUnitComponent bow = Bow();
  bow.set_regularattackanimations(0, "");
  Duel duel(bow);
  duel.Begin(duel.target);
  // Long enough for a whole burst, whose last shot would come at 1.25, so the empty log means that
  // no shot was fired at all.
  duel.Wait(2);
  EXPECT_THAT(duel.battle.Log, IsEmpty());
}

TEST(Attacks, SpreadsStayWithinTheirAngles) {
  for (const auto type : {core::RangedUnitComponent::Random, core::RangedUnitComponent::Spiral}) {
    Duel duel(Bow(type));
    Arrows arrows(&duel);
    for (int attack = 0; attack < 10; ++attack) {
      duel.Begin(duel.target);
      duel.Wait(1);
    }
    Fixed widest = 0;
    for (const Fixed3& velocity : arrows.velocities) {
      // `Angle` has no sign, so this covers both sides of the target.
      widest = Fixed::Max(widest, Fixed2::Angle(Fixed2(3, 4), velocity.XZ()) / Fixed::Deg2Rad);
    }
    EXPECT_LE(widest, 45 + Fixed::SmallNumber);
    // Rules out a spread that keeps all arrows close to the middle.
    EXPECT_GT(widest, 20);
  }
}

TEST(Attacks, TheRestOfABurstFollowsTheNextAttack) {
  Duel duel(Bow());
  Arrows arrows(&duel);
  duel.Begin(duel.target);
  duel.Wait(Fixed(0.625));
  duel.Weapon()->Interrupt();
  duel.Wait(Fixed(0.25));  // the second shot is skipped
  duel.Begin(duel.battle.Place("target", &duel.battle.Defenders, {0, 0, -9}));
  // The first shot left at 0.75 and the second, due at 1, fell into the interruption. The new
  // attack begins at 1.125, and the third shot at 1.25 already flies to its target. Its own hit
  // would come at 1.625, after this wait, so two arrows are all there are.
  duel.Wait(Fixed(0.25));
  ASSERT_EQ(arrows.velocities.size(), 2U);
  // The new target is at z = -9 and the old one at z = 4, so the sign tells them apart.
  EXPECT_LT(arrows.velocities[1].Z, 0);
}

TEST(Attacks, ShotsLeaveWhereTheUnitAims) {
  Duel duel(Bow());
  // No attack has begun, so the launch point must come from the direction to the given target: 2 *
  // 0.6 = 1.2 and 2 * 0.8 = 1.6.
  const auto* bow = duel.attacker->TryGetComponent<RangedUnitComponent>();
  // 2 units towards the target, and 1 above the ground.
  EXPECT_LT((bow->GetLaunchPoint(duel.target) - Fixed3(Fixed(1.2), 1, Fixed(1.6))).Magnitude(), Fixed::SmallNumber);
}

TEST(Attacks, CanHitWhatNoObstacleHides) {
  struct Case {
    const char* what;
    // The target is 5 units away and shots start 2 units out. The first obstacle is 3 units along
    // that line, the second only 1, so the way to the launch point has to be clear as well. The
    // third is at 10, beyond the target.
    Fixed3 obstacle;
    bool canHit;
  };
  for (const auto& [what, obstacle, canHit] : std::initializer_list<Case>{
           {"between them", {Fixed(1.8), 0, Fixed(2.4)}, false},
           {"between the shooter and where the shot starts", {Fixed(0.6), 1, Fixed(0.8)}, false},
           {"behind the target", {6, 0, 8}, true},
           {"beside them", {-2, 0, 4}, true}}) {
    Duel duel(Bow());
    const auto* bow = duel.attacker->TryGetComponent<IProjectileSpawner>();
    SetPosition(duel.battle.Place("target", nullptr, obstacle), obstacle);
    EXPECT_EQ(ProjectileSpawnerUtils::CanHit(*bow, duel.target, duel.battle.Physics), canHit) << what;
  }
}

template <class Weapon>
Weapon Gift() {
  Weapon gift;
  gift.add_attackanimations("attack");
  // Names an entity in the library of `Duel` whose components are handed to the target, among them
  // the slowness.
  gift.set_scomponentsource("gift");
  return gift;
}

TEST(Attacks, GiveComponents) {
  Duel duel(Gift<core::AddComponentsAttackComponent>());
  duel.Begin(duel.target);
  duel.Wait(Fixed(0.25));
  // Halfway to the trigger, which fires 0.5 s into the clip, nothing has been given yet.
  EXPECT_FALSE(IsSlowed(duel.target));
  duel.Wait(Fixed(0.25));
  const auto* slowed = duel.target->TryGetComponent<SlowedComponent>();
  ASSERT_TRUE(slowed);
  // The component takes the level of the attacker, and below it names the attacker as its source,
  // not the "gift".
  EXPECT_EQ(slowed->Level(), 2);
  EXPECT_EQ(slowed->SourceEntity(), duel.attacker);
  EXPECT_THROW(duel.Weapon()->CreateAttack(nullptr), std::invalid_argument);
}

TEST(Attacks, SupportersHealAsWell) {
  auto support = Gift<core::SupportUnitAttackComponent>();
  *support.mutable_shealamount() = Levels({10, 15});
  Duel duel(support);
  // Lowered so that the healing shows: 500 + 15, the amount of level 2.
  duel.target->TryGetComponent<HealthComponent>()->SetHealth(500);
  duel.Begin(duel.target);
  duel.Wait(Fixed(0.5));
  EXPECT_EQ(GetHealth(duel.target), 515);
  EXPECT_TRUE(IsSlowed(duel.target));
}

TEST(Attacks, TriggerUnitsSpawnSomethingAFewTimes) {
  core::SpawnTriggerUnitComponent mine;
  mine.add_attackanimations("attack");
  *mine.mutable_schargeuptime() = ToStored(Fixed(1.125));
  mine.set_sspawnentity("arrow");
  *mine.mutable_sspawnentityoffset() = ToStored(Fixed3(0, 2, 0));
  mine.set_numberofattacks(2);
  mine.set_destroyafterdone(true);
  Duel duel(mine);
  // Lifts the attacker to show that its height is ignored: the arrow appears at 2, the height of
  // the offset, and not at 5 + 2 = 7.
  SetPosition(duel.attacker, {0, 5, 0});
  for (int attack = 0; attack < 2; ++attack) {
    duel.Begin(duel.target);
    duel.Wait(1);
  }
  // The attacker leaves together with its second spawn, because `numberofattacks` is 2 and it is
  // destroyed when done.
  EXPECT_THAT(duel.battle.Log, ElementsAre("0.75 arrow appears", "1.75 arrow appears", "1.75 attacker leaves"));
  // "3" is the first arrow, the third entity to join after the attacker and the target.
  EXPECT_EQ(GetPosition(duel.battle.ActiveEntities.Get("3")), Fixed3(0, 2, 0));
}

}  // namespace
}  // namespace game
