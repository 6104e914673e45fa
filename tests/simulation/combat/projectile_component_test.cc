/*
 * Checks the flight of projectiles and the ballistics behind it. In the first half, a shooting
 * range spawns arrows from an archer at the origin and logs the impacts they report; the second
 * half calls the trajectory functions directly. A projectile moves along a parabola until it hits
 * a collider or its time is over, and its explosion does the damage. Hits are found at their exact
 * time within a frame, so impact times needn't be multiples of 0.125. Flights begin at 0.25, the
 * time of the battle when the arrow is spawned.
 */
#include "simulation/combat/projectile_component.h"

#include <gmock/gmock.h>

#include "simulation/combat/damage_component.h"
#include "simulation/combat/trajectory_utils.h"
#include "simulation/physics/collider_components.h"
#include "tests/simulation/battle.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// No multipliers for hits are set, so an arrow stops at the first one. Its explosion is small but
// has no falloff, so the target takes the full power.
core::ProjectileComponent Arrow(Fixed maxFlightTime) {
  core::ProjectileComponent arrow;
  arrow.set_sexplosion("explosion");
  *arrow.mutable_smaxflighttime() = ToStored(maxFlightTime);
  *arrow.mutable_sexplosiondata()->mutable_sdamageradius() = ToStored(Fixed::Half);
  arrow.mutable_sexplosiondata()->set_falloff(core::NoFalloff);
  return arrow;
}

struct Range {
  Battle battle{StoredEntity("unit", Health(100), Body(1)), StoredEntity("wall", core::EnvironmentComponent(), Body(1)),
                StoredEntity("arrow"), StoredEntity("explosion")};
  Entity* archer = battle.Place("unit", &battle.Attackers, {0, 0, 0});

  std::vector<std::string> impacts;
  // Logs the time and the number of targets. A projectile that ends reports none; its explosion
  // reports through the same event.
  void OnImpact(ProjectileComponent*, const ImpactData& impact) {
    impacts.push_back(impact.Time.ToString() + ": " + std::to_string(impact.Targets.size()));
  }

  // Gravity, power and the handler are set while the arrow is being spawned, before it flies its
  // first frame.
  Entity* Shoot(const core::ProjectileComponent& settings, const Fixed3& velocity, Fixed gravity = 0) {
    return battle.ActiveEntities.Spawn("arrow", [&](Entity* entity) {
      ProjectileComponent* arrow =
          SetUpProjectile(entity, GetPosition(archer), velocity, std::nullopt, settings, archer);
      arrow->Gravity = gravity;
      arrow->DamagePower = 40;
      arrow->Impact.Add<&Range::OnImpact>(this);
    });
  }
};

TEST(ProjectileComponent, FliesOnAParabola) {
  Range range;
  Entity* arrow = range.Shoot(Arrow(8), {8, 4, 0}, 2);
  for (const Fixed time : {Fixed(0.5), Fixed(1), Fixed(3)}) {
    range.battle.RunUntil(Fixed(0.25) + time);
    // Half of the gravity of 2 is 1, so the height is 4t - t²: after 3 seconds, 12 - 9 = 3. The
    // position is compared with a tolerance, as it may be rounded.
    const Fixed3 expected(8 * time, 4 * time - time * time, 0);
    EXPECT_LT((GetPosition(arrow) - expected).Magnitude(), Fixed::SmallNumber) << time.ToString();
  }
}

TEST(ProjectileComponent, HurtsWhomItHitsAndStops) {
  Range range;
  // With a radius of 1 the target begins at 3.5, which takes 3.5 / 8 = 0.4375 seconds. Added to
  // 0.25 this gives 0.6875, between two frames.
  Entity* target = range.battle.Place("unit", &range.battle.Defenders, {Fixed(4.5), 0, 0});
  range.battle.Place("unit", &range.battle.Attackers, {1, 0, 0});  // shots pass through allies
  Entity* arrow = range.Shoot(Arrow(8), {8, 0, 0});
  range.battle.RunUntil(2);
  EXPECT_EQ(GetHealth(target), 60);
  EXPECT_FALSE(range.battle.ActiveEntities.Contains(arrow));
  EXPECT_THAT(range.impacts, ElementsAre("0.6875: 0", "0.6875: 1"));  // the projectile ends before its explosion
}

TEST(ProjectileComponent, BouncesWithLessAndLessPower) {
  Range range;
  Entity* left = range.battle.Place("unit", &range.battle.Defenders, {-3, 0, 0});
  Entity* right = range.battle.Place("unit", &range.battle.Defenders, {3, 0, 0});
  // The flight may last just as long as the third hit needs, so a hit at the very end still
  // counts.
  core::ProjectileComponent ball = Arrow(Fixed(1.25));
  *ball.mutable_svelocitymultiplieronhit() = ToStored(Fixed3(1, 1, 1));
  *ball.mutable_sdamagemultiplieronhit() = ToStored(Fixed::Half);
  range.Shoot(ball, {8, 0, 0});  // hits the right after 0.25, the left after 0.75 and the right again after 1.25
  range.battle.RunUntil(3);
  // The power is halved with each hit: 40 on the right, 20 on the left, 10 on the right.
  EXPECT_EQ(GetHealth(right), 100 - 40 - 10);
  EXPECT_EQ(GetHealth(left), 100 - 20);
}

TEST(ProjectileComponent, EndsWithoutAHit) {
  struct Case {
    const char* what;
    Fixed3 velocity;
    Fixed maxFlightTime;
    const char* end;
  };
  // Time runs out at 0.25 + 1 = 1.25, and the end comes one frame later, at 1.375; without any
  // time it comes at 0.375 in the same way. The last two are given up at their start, 0.25. No
  // explosion follows, so there is a single entry.
  for (const auto& [what, velocity, maxFlightTime, end] : std::initializer_list<Case>{
           {"after its time, at the end of a frame", {8, 0, 0}, 1, "1.375: 0"},
           {"at once without a time", {8, 0, 0}, 0, "0.375: 0"},
           {"at once if it only goes up", {1, 20, 0}, 8, "0.25: 0"},
           {"at once if its speed is beyond all numbers", {2, 50000, 0}, 8, "0.25: 0"},
       }) {
    Range range;
    range.Shoot(Arrow(maxFlightTime), velocity);
    range.battle.RunUntil(3);
    EXPECT_THAT(range.impacts, ElementsAre(end)) << what;
  }
}

TEST(ProjectileComponent, NeedsAnExplosion) {
  Range range;
  range.battle.Place("wall", nullptr, {5, 0, 0});
  core::ProjectileComponent dud = Arrow(8);
  dud.clear_sexplosion();
  // Launching the dud is no error, which is why this stands outside the expectation. The exception
  // comes when it reaches the wall.
  range.Shoot(dud, {8, 0, 0});
  EXPECT_THROW(range.battle.RunUntil(2), std::runtime_error);
}

// ---- Ballistics

TEST(TrajectoryUtils, ArcsLandWhereTheyShould) {
  // The speed is the horizontal one, so a flight lasts distance / speed. In the second case that
  // is 2 seconds: gravity pulls the arc down by 4 * 2² / 2 = 8, so a rise of 2.5 per second ends 3
  // below the start. A negative drop lands higher up.
  struct Case {
    Fixed speed, drop, distance, gravity;
  };
  for (const auto& [speed, drop, distance, gravity] :
       std::initializer_list<Case>{{8, 0, 16, 4}, {8, 3, 16, 4}, {4, -2, 8, 1}, {8, 0, 16, 0}}) {
    const Fixed3 velocity = TrajectoryUtils::CalculateVelocity(speed, drop, distance, gravity);
    EXPECT_EQ(TrajectoryUtils::GetPositionAtTime({}, velocity, gravity, distance / speed), Fixed3(0, -drop, distance));
  }
  EXPECT_THROW(TrajectoryUtils::CalculateVelocity(0, 0, 1, 1), std::invalid_argument);
  EXPECT_THROW(TrajectoryUtils::CalculateVelocity(1, 0, 0, 1), std::invalid_argument);
  EXPECT_EQ(TrajectoryUtils::CalculateGravity(4, 2, 8), Fixed::Half);

  // Covers 8 units in 2 seconds, 4 across per second, and as much upwards to land at the same
  // height.
  const Fixed3 throwing = TrajectoryUtils::CalculateVelocityForImpactPoint({1, 0, 0}, {9, 0, 0}, 2, 4);
  EXPECT_EQ(throwing, Fixed3(4, 4, 0));
  // Unlike above, no distance is not an error here but gives no velocity.
  EXPECT_EQ(TrajectoryUtils::CalculateVelocityForImpactPoint({1, 0, 0}, {1, 0, 0}, 2, 4), Fixed3::Zero);
}

TEST(TrajectoryUtils, FlightsEndAtTheFirstHit) {
  Range range;
  // The wall begins at 8. From 2, at a speed of 2, a flight takes 3 seconds to get there. It
  // starts outside the archer, who fills the space up to 1.
  Entity* wall = range.battle.Place("unit", nullptr, {9, 0, 0});
  const auto& all = range.battle.Physics.GetColliders(ColliderGroups::ID::All);
  const auto fly = [&](Fixed gravity, Fixed maxTime) {
    return TrajectoryUtils::SimulateFlight(all, {2, 0, 0}, {2, 0, 0}, gravity, maxTime);
  };
  EXPECT_EQ(fly(0, 4).Time, 3);
  EXPECT_EQ(fly(0, 4).HitCollider->Owner(), wall);
  // A flight that is cut short reports its full time and no collider.
  EXPECT_EQ(fly(0, 2).Time, 2);
  EXPECT_EQ(fly(0, 2).HitCollider, nullptr);
  EXPECT_EQ(fly(8, 4).HitCollider, nullptr);  // falls short
  EXPECT_EQ(fly(8, 0).Time, 0);
}

/// The hit times of a ray that is nearly parallel to an axis may overflow, so that it hits walls far to its side. A
/// simulated flight must give the same hits.
TEST(TrajectoryUtils, FlightsHitWhatRaysHit) {
  Range range;
  // The boxes stand on a diagonal, far to the side of a ray that runs along Z at about x = -9.
  for (const int32_t x : {3, 8, 20}) {
    range.battle.Place("explosion", nullptr, {x, 0, x})->AddComponent<BoxColliderComponent>()->SetSize({2, 2, 2});
  }
  const auto& all = range.battle.Physics.GetColliders(ColliderGroups::ID::All);
  // The drift is given in raw units of Fixed. At 0 the ray is exactly parallel to the axis; the
  // others are barely tilted.
  for (const int32_t drift : {0, -3, -4, -50, -1000}) {
    const Ray3D ray({-9, 0, 0}, {Fixed::FromRaw(drift), 0, 1});
    // The expectation is whatever the ray hits, even if that is a wall it should pass. As the
    // direction is about 1 long, 40 serves both as distance and as time.
    const PhysicsSystem::Hit hit = range.battle.Physics.Raycast(all, ray, 40);
    const TrajectoryUtils::Flight flight = TrajectoryUtils::SimulateFlight(all, ray.Origin, ray.Direction, 0, 40);
    EXPECT_EQ(flight.HitCollider, hit.collider) << drift;
  }
}

}  // namespace
}  // namespace game
