#include "simulation/math/sphere.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace game {
namespace {

TEST(SphereTest, OwnsItsSurface) {
  const Sphere sphere({0, 0, 0}, 2);
  EXPECT_TRUE(sphere.Contains({2, 0, 0}));
  EXPECT_FALSE(sphere.Contains({2 + Fixed::Epsilon, 0, 0}));
  EXPECT_EQ(sphere.FindClosestPoint({0, 6, 0}), Fixed3(0, 2, 0));
  EXPECT_EQ(sphere.FindClosestPoint({0, 1, 0}), Fixed3(0, 1, 0));
  EXPECT_TRUE(sphere.IsOverlapping(AABox({3, 0, 0}, {2, 2, 2})));
  EXPECT_FALSE(sphere.IsOverlapping(Box({3, 3, 0}, {0, 0, 0}, {2, 2, 2})));
  EXPECT_EQ(sphere.GetBoundingAABox(), AABox({0, 0, 0}, {4, 4, 4}));
}

TEST(SphereTest, RaysHitItsOutside) {
  const Sphere sphere({0, 0, 0}, 2);
  const RayHit3D fromSurface = sphere.Raycast({{-2, 0, 0}, Fixed3::Right});
  EXPECT_TRUE(fromSurface);
  EXPECT_EQ(fromSurface.time, 0);
  EXPECT_EQ(fromSurface.surfaceNormal, Fixed3::Left);
  EXPECT_EQ(sphere.Raycast({{-5, 0, 0}, Fixed3::Right}).time, 3);
  EXPECT_EQ(sphere.Raycast({{-1, 0, 0}, Fixed3::Up}).surfaceNormal, Fixed3::Down);
  EXPECT_FALSE(sphere.Raycast({{-5, 0, 0}, Fixed3::Left}));
}

TEST(SphereTest, GrowsWithTheLargestScale) { EXPECT_EQ(Sphere({1, 2, 3}, {1, 3, 2}, 2).Radius(), 6); }

}  // namespace
}  // namespace game
