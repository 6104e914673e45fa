#include "engine/math/scalars.h"

#include <gtest/gtest.h>

#include <climits>
#include <cmath>
#include <numbers>
#include <utility>

namespace game {
namespace {

TEST(Scalars, RoundHalvesToEvenAndSurviveAnyFloat) {
  const std::pair<float, int> rows[] = {
      {0.5f, 0}, {2.5f, 2}, {3.5f, 4}, {-2.5f, -2}, {2.51f, 3}, {0x1p31f, INT_MAX}, {-INFINITY, INT_MIN}, {NAN, 0}};
  for (const auto& [value, rounded] : rows) EXPECT_EQ(RoundToInt(value), rounded) << value;
}

TEST(Scalars, NeverPassTheirTarget) {
  EXPECT_EQ(Lerp(2, 4, 0.25f), 2.5f);
  EXPECT_EQ(Lerp(100, 0.1f, 7), 0.1f);
  EXPECT_EQ(Lerp(2, 4, -1), 2);
  EXPECT_EQ(Lerp(2, 4, NAN), 2);
  EXPECT_EQ(MoveTowards(1, 5, 3), 4);
  EXPECT_EQ(MoveTowards(1, -5, 3), -2);
  EXPECT_EQ(MoveTowards(1, 2, 3), 2);
}

TEST(Angles, WrapIntoHalfATurnEitherWay) {
  const std::pair<float, float> rows[] = {{190, -170}, {-190, 170}, {540, 180}, {720, 0}, {-30, -30}};
  for (const auto& [angle, wrapped] : rows) EXPECT_NEAR(ToSignedAngleDegrees(angle), wrapped, 1e-3f) << angle;
  constexpr float PI = std::numbers::pi_v<float>;
  EXPECT_EQ(ToSignedAngleRadians(PI), PI);
  EXPECT_EQ(ToSignedAngleRadians(-PI), -PI);
}

TEST(Angles, TakeTheShorterWay) {
  EXPECT_EQ(DeltaAngle(350, 730), 20);
  EXPECT_EQ(DeltaAngle(10, 350), -20);
  EXPECT_EQ(DeltaAngle(180, 0), 180);
  EXPECT_EQ(LerpAngle(350, 10, 0.25f), 355);
  EXPECT_EQ(LerpAngle(350, 10, 2), 370);
}

}  // namespace
}  // namespace game
