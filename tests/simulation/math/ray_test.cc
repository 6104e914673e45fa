#include "simulation/math/ray.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace game {
namespace {

TEST(RayTest, DividesByItsDirection) {
  EXPECT_EQ(Ray2D({}, Fixed2::Right).DirectionFrac, Fixed2(1, Fixed::BigNumber));
  EXPECT_EQ(Ray2D({}, Fixed2::Left).DirectionFrac, Fixed2(-1, Fixed::BigNumber));
  EXPECT_EQ(Ray2D({}, Fixed2(Fixed::Epsilon, -Fixed::Epsilon)).DirectionFrac,
            Fixed2(Fixed::BigNumber, Fixed::MinValue));
}

TEST(RayTest, FindsTheClosestPointOfItsWholeLine) {
  const Ray3D ray({1, 1, 1}, Fixed3::Right);
  EXPECT_EQ(ray.GetPoint(Fixed3(-5, 7, 7)), Fixed3(-5, 1, 1));
}

}  // namespace
}  // namespace game
