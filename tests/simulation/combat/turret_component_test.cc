/*
 * Checks how a turret turns to a target, shoots in bursts, goes back to rest, stands still when
 * stunned and shows its state to the view. The fixture places one tower, records the shots as they
 * join the battle and gives the aim in whole degrees. Tests advance it by frames of an eighth of a
 * second, so a rotation speed of 160 means 20 degrees at a time.
 */
#include "simulation/combat/turret_component.h"

#include <gmock/gmock.h>

#include "schemas/navigation.pb.h"
#include "simulation/abilities/status_effects.h"
#include "simulation/combat/projectile_component.h"
#include "tests/simulation/battle.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::ElementsAreArray;

/// Turns 20 degrees of yaw or 10 degrees of pitch in a frame.
core::TurretComponent Cannon(int32_t burstSize = 0) {
  // At a speed of 10, the flight time of 5 just covers the range of 50. With one shot a second, 60
  // damage per second make 60 for a shot.
  core::TurretComponent cannon;
  cannon.set_sprojectile("ball");
  cannon.mutable_sprojectiledata()->set_sexplosion("blow");
  *cannon.mutable_sprojectiledata()->mutable_smaxflighttime() = ToStored(5);
  *cannon.mutable_smaxrange() = ToStored(50);
  *cannon.mutable_syawrotationspeed() = ToStored(160);
  *cannon.mutable_spitchrotationspeed() = ToStored(80);
  *cannon.mutable_scooldown() = ToStored(1);
  *cannon.mutable_sinactivepitch() = ToStored(30);
  *cannon.mutable_srotationpivot() = ToStored(Fixed3(0, 2, 0));
  *cannon.mutable_sprojectilespeed() = ToStored(10);
  *cannon.mutable_sdamagepersecond() = Levels({60});
  cannon.set_burstsize(burstSize);
  *cannon.mutable_sburstspreadanglex() = ToStored(30);
  return cannon;
}

core::TurretTargetFinderComponent Lookout() {
  core::TurretTargetFinderComponent lookout;
  lookout.add_stargets();
  lookout.set_updateinterval(1);
  return lookout;
}

/// A tower that faces +Z.
struct Tower {
  Battle battle;
  // Declared after the battle, since it is taken from an entity that the battle has placed.
  TurretComponent* turret;

  explicit Tower(const core::TurretComponent& cannon = Cannon())
      : battle({StoredEntity("tower", cannon, Lookout()), StoredEntity("target", Body(1)), StoredEntity("ball"),
                StoredEntity("blow")}),
        turret(battle.Place("tower", &battle.Defenders, {0, 0, 0})->TryGetComponent<TurretComponent>()) {
    battle.ActiveEntities.EntityAdded.Add<&Tower::OnEntityAdded>(this);
  }

  Entity* PlaceTarget(const Fixed3& position) { return battle.Place("target", &battle.Attackers, position); }
  // The end is computed from the current time, so calls can follow each other.
  void Wait(Fixed time) { battle.RunUntil(battle.Time.CurrentTime() + time); }

  std::string Aim() const { return InDegrees(turret->Yaw()) + " " + InDegrees(turret->Pitch()); }
  std::vector<std::string> ShotTimes;
  std::vector<std::string> ShotAngles;
  Fixed DamagePower;

 private:
  static std::string InDegrees(Fixed angle) { return (angle * Fixed::Rad2Deg).ToString("0"); }
  // Reads velocity and power right away, so a shot must be fully set up when it joins. The angle
  // is measured on the ground from +Z, the direction the tower faces.
  void OnEntityAdded(IReadOnlyEntitySet*, Entity* entity) {
    const auto* ball = entity->TryGetComponent<ProjectileComponent>();
    if (!ball) return;
    ShotTimes.push_back(battle.Time.CurrentTime().ToString());
    ShotAngles.push_back(InDegrees(Fixed2::SignedAngle(Fixed2::Up, ball->Velocity.XZ())));
    DamagePower = ball->DamagePower;
  }
};

constexpr Fixed FRAME = Fixed(1) / 8;

TEST(Turret, TurnsToItsTargetAndThenShootsAgainAndAgain) {
  Tower tower;
  // The yaw needed is atan(9 / 12), about 37 degrees. The pivot is 2 above the target and 15 away
  // from it, so the pitch is atan(2 / 15), about 8.
  tower.PlaceTarget({9, 0, 12});
  std::vector<std::string> aims;
  for (int frame = 0; frame < 4; ++frame) {
    EXPECT_FALSE(tower.turret->IsAttacking());
    tower.Wait(FRAME);
    aims.push_back(tower.Aim());
  }
  // The pitch stays at 30 in the first frame and begins to sink in the frame in which the yaw
  // arrives. The last step of each is shortened so as not to turn too far.
  EXPECT_THAT(aims, ElementsAre("20 30", "37 20", "37 10", "37 8"));
  EXPECT_TRUE(tower.turret->IsAttacking());
  // The first shot has just been fired in this frame, so the whole cooldown is left.
  EXPECT_EQ(tower.turret->RemainingCooldown(), 1);
  tower.Wait(2);
  EXPECT_THAT(tower.ShotTimes, ElementsAre("0.625", "1.625", "2.5"));
}

TEST(Turret, DividesAShotAmongItsBurst) {
  struct Case {
    int32_t burstSize;
    std::vector<std::string> angles;
    Fixed damagePower;
  };
  // The angles are spread evenly over 30 degrees in all, and the 60 damage are divided by the
  // number of balls. A burst size of 0 counts as a single ball.
  for (const auto& [burstSize, angles, damagePower] :
       std::initializer_list<Case>{{0, {"0"}, 60}, {2, {"-15", "15"}, 30}, {3, {"-15", "0", "15"}, 20}}) {
    Tower tower(Cannon(burstSize));
    tower.PlaceTarget({0, 0, 10});
    // Long enough to lower the barrel and fire once, too short for a second burst.
    tower.Wait(1);
    EXPECT_THAT(tower.ShotAngles, ElementsAreArray(angles));
    EXPECT_EQ(tower.DamagePower, damagePower);
  }
}

TEST(Turret, RestsWhenItHadNothingToDoForAWhile) {
  Tower tower;
  // These idle seconds must not shorten the wait after the target has gone.
  tower.Wait(2);
  Entity* target = tower.PlaceTarget({9, 0, 12});
  tower.Wait(1);
  target->Dispose();
  // The turret keeps its aim for three seconds and starts to turn back in the next frame, again
  // with the yaw first.
  tower.Wait(3);
  EXPECT_EQ(tower.Aim(), "37 8");
  tower.Wait(FRAME);
  EXPECT_EQ(tower.Aim(), "17 8");
  tower.Wait(1);
  EXPECT_EQ(tower.Aim(), "0 30");
}

TEST(Turret, StandsStillWhileItIsStunned) {
  Tower tower;
  tower.PlaceTarget({9, 0, 12});
  tower.Wait(FRAME);
  // The stun comes when the turret is halfway through its turn, so any movement would show in the
  // aim.
  tower.turret->Owner()->AddComponent<StunnedComponent>(
      [](StunnedComponent* stun) { *stun->MutableStored()->mutable_sduration() = Levels({1}); });
  tower.Wait(1);
  EXPECT_EQ(tower.Aim(), "20 30");
  tower.Wait(1);
  // Without the stun the first shot comes at 0.625; it is late by exactly the second that was
  // lost.
  EXPECT_THAT(tower.ShotTimes, ElementsAre("1.625"));
}

TEST(Turret, ShowsTheViewWhatItDoes) {
  Tower tower;
  tower.PlaceTarget({9, 0, 12});
  // The shot falls in the fourth frame, so one frame of the cooldown has passed.
  tower.Wait(5 * FRAME);
  const std::unique_ptr<Component> clone = tower.turret->Clone();
  // Points into the clone, which must live as long as this is used.
  const auto* shown = ComponentAs<TurretComponent>(clone.get());
  EXPECT_EQ(shown->Yaw(), tower.turret->Yaw());
  EXPECT_EQ(shown->RemainingCooldown(), Fixed(7) / 8);
  EXPECT_TRUE(shown->IsAttacking());
  // The clone carries the values to show, but not the nodes.
  EXPECT_TRUE(shown->AllNodes().empty());
}

}  // namespace
}  // namespace game
