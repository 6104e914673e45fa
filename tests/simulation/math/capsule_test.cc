/*
 * Checks the extent of capsules, the rays that hit them and the line segment measurements. A
 * capsule is an upright axis with a radius around it; its height is the length of that axis, so
 * the caps come on top.
 */
#include "simulation/math/capsule.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace game {
namespace {

TEST(CapsuleTest, StandsAroundItsAxis) {
  // An odd height can't be split evenly: of 3 raw steps, 1 goes up and 2 go down.
  const Capsule capsule(FixedMatrix4x3::Identity, 1, 3 * Fixed::Epsilon);
  EXPECT_EQ(capsule.Top(), Fixed3(0, Fixed::Epsilon, 0));
  EXPECT_EQ(capsule.Bottom(), Fixed3(0, -2 * Fixed::Epsilon, 0));

  const Capsule tall(FixedMatrix4x3::CreateTranslation({5, 0, 0}), 1, 4);
  EXPECT_FALSE(tall.Contains({6, 2, 0}));
  EXPECT_TRUE(tall.Contains({6 - Fixed::Epsilon * 65536, 2, 0}));
  EXPECT_EQ(tall.FindClosestPoint({9, 1, 0}), Fixed3(6, 1, 0));
  // Height 4 and a cap of radius 1 at either end make 6.
  EXPECT_EQ(tall.GetBoundingAABox(), AABox({5, 0, 0}, {2, 6, 2}));
}

TEST(CapsuleTest, GrowsWithTheLargerHorizontalScale) {
  // The radius 2 is scaled by 2, the larger of x and z. The 3 of y doesn't count.
  EXPECT_EQ(Capsule({1, 2, 3}, {0, 0, 0}, {1, 3, 2}, 2, 1).Radius(), 4);
}

TEST(CapsuleTest, RaysHitBodyAndCaps) {
  // Marks a miss in the table, and is also the time that a missing ray returns.
  const Fixed never = Fixed::MaxValue;
  const struct {
    Fixed3 origin, direction;
    Fixed time;
    Fixed3 normal;
  } cases[] = {
      {{-3, 1, 0}, Fixed3::Right, 2, Fixed3::Left},     {{-3, 3, 0}, Fixed3::Right, 3, Fixed3::Up},  // grazes the top
      {{-3, 4, 0}, Fixed3::Right, never, Fixed3::Zero}, {{-3, 1, 0}, Fixed3::Left, never, Fixed3::Zero},
      {{0, 1, 0}, Fixed3::Right, 0, Fixed3::Left},  // from inside
      {{0, 9, 0}, Fixed3::Down, 6, Fixed3::Up},     // along the axis
      {{0, -9, 0}, Fixed3::Up, 6, Fixed3::Down},        {{2, 9, 0}, Fixed3::Down, never, Fixed3::Zero},
  };
  // The caps end at y = 3 and -3, so the rays along the axis from 9 and -9 travel 6.
  const Capsule capsule(FixedMatrix4x3::Identity, 1, 4);
  for (const auto& c : cases) {
    const RayHit3D hit = capsule.Raycast({c.origin, c.direction});
    EXPECT_EQ(hit.isHit, c.time != never) << c.origin.ToString();
    EXPECT_EQ(hit.time, c.time) << c.origin.ToString();
    EXPECT_EQ(hit.surfaceNormal, c.normal) << c.origin.ToString();
  }
  // Almost parallel to the axis, the result must stay close to the 6 of the upright ray.
  const RayHit3D nearlyUpright = capsule.Raycast({{0, 9, 0}, Fixed3(Fixed(0.01), -1, 0).Normalized()});
  EXPECT_TRUE(nearlyUpright.isHit);
  EXPECT_LT(Fixed::Abs(nearlyUpright.time - 6), Fixed(0.01));
}

TEST(CapsuleTest, IsASphereWithoutHeight) {
  const Capsule capsule(FixedMatrix4x3::Identity, 1, 0);
  const RayHit3D hit = capsule.Raycast({{-3, 0, 0}, Fixed3::Right});
  EXPECT_EQ(hit.time, 2);
  EXPECT_EQ(hit.surfaceNormal, Fixed3::Left);
  EXPECT_TRUE(capsule.Contains({0, Fixed::Half, 0}));
}

TEST(LineSegmentTest, MeasuresAlongItself) {
  const LineSegment3D segment({0, 0, 0}, {4, 0, 0});
  // Times are fractions of the length, held between 0 and 1: x = 1 of 4 gives 0.25, and x = 9
  // gives 1.
  EXPECT_EQ(segment.GetTime(Fixed3(1, 9, 0)), Fixed(0.25));
  EXPECT_EQ(segment.GetTime(Fixed3(9, 9, 0)), 1);
  EXPECT_EQ(segment.GetDistance({-3, 4, 0}), 5);
  EXPECT_EQ(segment.GetPoint(Ray3D({3, 5, 1}, Fixed3::Up)), Fixed3(3, 0, 0));
  // A parallel ray is equally close everywhere, and the start of the segment is returned.
  EXPECT_EQ(segment.GetTime(Ray3D({3, 5, 1}, Fixed3::Right)), 0);
}

}  // namespace
}  // namespace game
