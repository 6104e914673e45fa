#include "simulation/math/fixed_vectors.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace game {
namespace {

constexpr Fixed TINY = Fixed::FromRaw(65536);  // the shortest length whose square isn't rounded to zero

TEST(FixedVectorsTest, MeasuresLengths) {
  EXPECT_EQ(Fixed2(3, 4).Magnitude(), 5);
  EXPECT_EQ(Fixed3(2, 3, 6).Magnitude(), 7);
  EXPECT_EQ(Fixed2(TINY, 0).Normalized(), Fixed2::Right);
  EXPECT_EQ(Fixed2(TINY - Fixed::Epsilon, TINY - Fixed::Epsilon).Normalized(), Fixed2::Zero);

  // The square of a long vector wraps to a negative number.
  EXPECT_THROW(Fixed2(50000, 0).Magnitude(), std::out_of_range);
  EXPECT_EQ(Fixed3(50000, 0, 0).Magnitude(), 0);
  EXPECT_THROW(Fixed2::One / 0, DivideByZeroError);
}

TEST(FixedVectorsTest, LimitsLengths) {
  Fixed2 v(3, 4);
  EXPECT_FALSE(Fixed2::ClampMagnitude(&v, 5));
  EXPECT_TRUE(Fixed2::ClampMagnitude(&v, 0));
  EXPECT_EQ(v, Fixed2::Zero);

  const Fixed3 half = Fixed3::Up * Fixed::Half;
  EXPECT_EQ(Fixed3::ClampMagnitude(half, 0, 1), half);
  EXPECT_EQ(Fixed3::ClampMagnitude(half, 1, 2), Fixed3::Up);
  EXPECT_EQ(Fixed3::ClampMagnitude(Fixed3::Up * 9, 1, 2), Fixed3::Up * 2);
  try {
    Fixed3::ClampMagnitude(Fixed3::Zero, 0, 1);
    ADD_FAILURE();
  } catch (const std::invalid_argument& error) {
    EXPECT_STREQ(error.what(), "[Fixed3] Zero vector has no direction!");
  }
}

TEST(FixedVectorsTest, ProjectsOnShortNormalsOnlyAsMember) {
  const Fixed2 normal(Fixed(0.015625), 0);
  EXPECT_EQ(Fixed2(3, 4).Project(normal), Fixed2(3, 0));
  EXPECT_EQ(Fixed2::Project({3, 4}, normal), Fixed2::Zero);
  EXPECT_EQ(Fixed2(3, 4).Project(Fixed2::Zero), Fixed2::Zero);
  EXPECT_EQ(Fixed3::ProjectOnPlane({1, 2, 3}, Fixed3::Up * 2), Fixed3(1, 0, 3));
  EXPECT_EQ(Fixed2::Reflect({1, -1}, Fixed2::Up), Fixed2::One);
}

TEST(FixedVectorsTest, MeasuresAnglesInThePlane) {
  EXPECT_EQ(Fixed2::SignedAngle(Fixed2::Right, Fixed2::Up), -Fixed::PiOver2);
  EXPECT_EQ(Fixed2::SignedAngle(Fixed2::Right, Fixed2::Down), Fixed::PiOver2);
  EXPECT_EQ(Fixed2::FullAngle(Fixed2::Right, Fixed2::Up), 3 * Fixed::PiOver2 + Fixed::Epsilon);
  EXPECT_EQ(Fixed2::AngularDiameter(1, 2), 2 * Fixed::Atan2(1, 1));
  EXPECT_EQ(Fixed2(1, 2).Cross(), Fixed2(2, -1));
  EXPECT_EQ(Fixed2(1, 2).Rotate(Fixed::PiOver2), Fixed2(-2, 1));
}

TEST(FixedVectorsTest, MeasuresAnglesInSpace) {
  EXPECT_EQ(Fixed3::Cross(Fixed3::Right, Fixed3::Up), Fixed3::Forward);
  EXPECT_EQ(Fixed3::SignedAngle(Fixed3::Right, Fixed3::Up, Fixed3::Forward), Fixed::PiOver2);
  EXPECT_EQ(Fixed3::SignedAngle(Fixed3::Right, Fixed3::Up, Fixed3::Back), -Fixed::PiOver2);
  EXPECT_EQ(Fixed3::Angle(Fixed3::Right, Fixed3::Left), Fixed::Pi);
  EXPECT_EQ(Fixed3::SignedAngle(Fixed3::Right, Fixed3::Left, Fixed3::Up), 0);

  const Fixed3 turned = Fixed3::RotateTowards(Fixed3::Right, Fixed3::Up, 1);
  EXPECT_EQ(turned, Fixed3(Fixed::Cos(1), Fixed::Sin(1), 0));
  EXPECT_EQ(Fixed3::RotateTowards(Fixed3::Right, Fixed3::Up, 9), Fixed3::Up);
}

TEST(FixedVectorsTest, MovesTowards) {
  Fixed3 place = Fixed3::Zero;
  const Fixed3 target(3, 0, 4);
  EXPECT_FALSE(Fixed3::MoveTowards(&place, target, -5));
  EXPECT_LT((place + target).Magnitude(), Fixed::SmallNumber);
  EXPECT_TRUE(Fixed3::MoveTowards(&place, target, 11));
  EXPECT_EQ(place, target);
  EXPECT_TRUE(Fixed3::MoveTowards(&place, target, -1));
}

TEST(FixedVectorsTest, HashesFractionsOnly) {
  EXPECT_EQ(std::hash<Fixed2>()({Fixed(1.5), 0}), std::hash<Fixed2>()({Fixed(2.5), 0}));
  EXPECT_NE(std::hash<Fixed3>()({0, 0, Fixed(1.5)}), std::hash<Fixed3>()(Fixed3::Zero));
}

TEST(FixedVectorsTest, Prints) {
  EXPECT_EQ(Fixed2(1000, Fixed(-0.5)).ToString(), "(1,000.0000, -0.5000)");
  EXPECT_EQ(Fixed3(1, Fixed(-0.5), 0).ToString(), "(1, -0.5, 0)");
  EXPECT_EQ(Fixed3(1, Fixed(-0.5), 0).ToString("0.00"), "(1.00, -0.50, 0.00)");
}

}  // namespace
}  // namespace game
