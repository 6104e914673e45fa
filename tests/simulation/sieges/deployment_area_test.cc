/*
 * Checks where units may be deployed: in a ring around the origin or a sector of it. Area builds
 * the shapes, IsInDeployArea tests points against them, Clamp pulls points in, and the searches
 * for a spawn point also deal with blockers and the navigation grid. Points hold the x and z of
 * the world, and angle 0 faces down, towards negative z.
 */
#include "simulation/sieges/deployment_area.h"

#include <gmock/gmock.h>

#include "simulation/units/unit_tags.h"
#include "tests/simulation/battle.h"

namespace game {
namespace {

using testing::HasSubstr;
using testing::ThrowsMessage;

constexpr Fixed3 DOWN = {0, 0, -30};

// The message takes its angles in degrees, but offsetAngle is in radians. No maximum radius is
// stored, so the default of 38 applies.
DeploymentArea Area(Fixed maxAngle, Fixed angle, Fixed offsetAngle = 0, Fixed minRadius = 25) {
  core::DeploymentAreaData stored;
  *stored.mutable_smaxangle() = ToStored(maxAngle);
  *stored.mutable_sangle() = ToStored(angle);
  *stored.mutable_sminradius() = ToStored(minRadius);
  return DeploymentArea(DeploymentAreaData(stored), offsetAngle);
}

void ExpectNear(const Fixed2& point, const Fixed2& expected) {
  EXPECT_LT((point - expected).Magnitude(), Fixed(0.02)) << point.ToString() << " instead of " << expected.ToString();
}

TEST(DeploymentArea, IsPartOfARing) {
  const DeploymentArea ring = Area(360, 70), sector = Area(0, 90), opposite = Area(0, 90, Fixed::PiTimes2 / 2);
  struct Case {
    const DeploymentArea* area;
    Fixed2 point;
    bool isIn;
  };
  // The sector reaches 45 degrees to either side of down: {10, -30} lies about 18 degrees off and
  // is in, {30, -10} about 72 degrees off and is out.
  for (const Case& each :
       {Case{&ring, {0, -25}, true}, Case{&ring, {0, -38}, true}, Case{&ring, {30, 0}, true},
        Case{&ring, {0, 30}, true}, Case{&ring, {0, Fixed(-24.9)}, false}, Case{&ring, {0, Fixed(-38.1)}, false},
        Case{&sector, {10, -30}, true}, Case{&sector, {30, -10}, false}, Case{&sector, {0, 30}, false},
        Case{&opposite, {0, 30}, true}, Case{&opposite, {0, -30}, false}}) {
    EXPECT_EQ(each.area->IsInDeployArea(each.point), each.isIn) << each.point.ToString();
  }
}

TEST(DeploymentArea, PullsPointsIn) {
  const DeploymentArea sector = Area(0, 90), ring = Area(360, 70);
  const Fixed diagonal = Fixed::Sqrt(Fixed::Half);
  // The point moves to the edge at 45 degrees and keeps its length, the root of 30 * 30 + 10 * 10.
  // Fixed::Zero is spelled out because a literal 0 would convert to a null entity pointer and pick
  // the other overload.
  ExpectNear(sector.Clamp({30, -10}, Fixed::Zero), Fixed2(diagonal, -diagonal) * Fixed::Sqrt(1000));
  ExpectNear(sector.Clamp({0, -30}, 2), {0, -30});
  // A margin of 2 narrows the radii from 25 and 38 to 27 and 36.
  ExpectNear(sector.Clamp({0, -10}, 2), {0, -27});
  ExpectNear(sector.Clamp({0, -50}, 2), {0, -36});
  ExpectNear(ring.Clamp({0, 50}, 2), {0, 36});
}

TEST(DeploymentArea, PullsPointsIntoTheCamerasView) {
  const DeploymentArea area = Area(360, 70);
  const Fixed right = Fixed::PiOver2;
  struct Case {
    Fixed2 point;
    Fixed cameraAngle;
    Fixed2 expected;
  };
  // The view reaches HalfAngle, here 35 degrees, to either side of the camera's angle. Points far
  // outside it land on the nearer edge at the minimum radius.
  for (const Case& each : {
           Case{{0, -30}, 0, {0, -30}},
           Case{{0, 30}, 0, {0, -25}},     // straight behind
           Case{{30, 0}, right, {30, 0}},  // in front of a camera that faces this way
           Case{{0, 30}, right, Fixed2::Down.Rotate(right + area.HalfAngle) * 25},
           Case{{30, 1}, 0, Fixed2::Down.Rotate(area.HalfAngle) * 25},  // just over 90 degrees to the side
           Case{{-30, 1}, 0, Fixed2::Down.Rotate(-area.HalfAngle) * 25},
       }) {
    ExpectNear(area.Clamp(each.point, Fixed::Zero, each.cameraAngle), each.expected);
  }
  ExpectNear(Area(360, 70, 0, 0).Clamp({0, 30}, Fixed::Zero, 0), {0, 0});
}

/// A unit with a deploy radius of 1.
core::Entity Unit() { return StoredEntity("unit", core::MeleeUnitComponent(), Body(1)); }

TEST(DeploymentArea, FindsFreePlaces) {
  core::DeployBlockerComponent blocker;
  *blocker.mutable_sradius() = ToStored(2);
  Battle battle({Unit(), StoredEntity("rain", core::PowerComponent()), StoredEntity("camp", blocker)});
  const Entity* unit = battle.Library.Get("unit");
  const DeploymentArea area = Area(360, 70);
  ASSERT_EQ(GetDeployRadius(unit), 1);
  const auto find = [&](const Fixed2& point, const Entity* entity) {
    return area.GetSpawnPointSmooth(point, entity, battle.ActiveEntities, &battle.Navigation);
  };
  battle.Place("camp", &battle.Defenders, DOWN);
  // The unit is pushed away from the blocker's centre until both radii fit between them: 2 + 1 =
  // 3.
  ExpectNear(find({Fixed::Half, -30}, unit), {3, -30});
  ExpectNear(find({Fixed::Half, -34}, unit), {Fixed::Half, -34});
  ExpectNear(find({0, -30}, unit), {0, -30});  // at the blocker's centre there is no direction to push in
  battle.Place("camp", &battle.Defenders, DOWN + Fixed3(4, 0, 0));
  find({Fixed::Half, -30}, unit);  // the two blockers push it back and forth, but the loop ends

  const Entity* power = battle.Library.Get("rain");
  // An entity with a PowerComponent isn't bound to the area, so its point comes back unchanged.
  EXPECT_EQ(find({500, 0}, power), Fixed2(500, 0));
  EXPECT_EQ(area.Clamp({500, 0}, power), Fixed2(500, 0));
  EXPECT_EQ(area.Clamp({500, 0}, power, 0), Fixed2(500, 0));

  EXPECT_THAT(
      [&] {
        // A minimum radius of 38 equals the default maximum, which leaves a ring without width.
        Area(360, 70, 0, 38).GetSpawnPoint({0, 0}, unit, &battle.Navigation);
      },
      ThrowsMessage<NoDeploySpaceError>(
          HasSubstr("[DeploymentArea] Unable to find space to deploy a entity in the deployment area. Inner "
                    "exception: [NavigationGrid] Unable to find pattern")));
}

}  // namespace
}  // namespace game
