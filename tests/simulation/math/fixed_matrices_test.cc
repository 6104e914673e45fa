#include "simulation/math/fixed_matrices.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace game {
namespace {

constexpr Fixed QUARTER_TURN = Fixed::PiOver2;

TEST(FixedMatricesTest, ScalesThenTurnsThenMoves) {
  EXPECT_EQ(FixedMatrix3x2::CreateTRS({10, 20}, QUARTER_TURN, {2, 3}) * Fixed2(1, 1), Fixed2(7, 22));
  EXPECT_EQ(FixedMatrix4x3::CreateTRS({10, 20, 30}, {0, 0, QUARTER_TURN}, {2, 3, 4}) * Fixed3(1, 1, 1),
            Fixed3(7, 22, 34));
}

TEST(FixedMatricesTest, TurnsAboutZThenXThenY) {
  const struct {
    Fixed3 angles, from, to;
  } cases[] = {
      {{QUARTER_TURN, 0, 0}, Fixed3::Up, Fixed3::Forward},
      {{0, QUARTER_TURN, 0}, Fixed3::Right, Fixed3::Back},
      {{0, 0, QUARTER_TURN}, Fixed3::Right, Fixed3::Up},
      {{QUARTER_TURN, 0, QUARTER_TURN}, Fixed3::Right, Fixed3::Forward},
      {{QUARTER_TURN, QUARTER_TURN, 0}, Fixed3::Up, Fixed3::Right},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(FixedMatrix4x3::CreateRotationFromAngles(c.angles) * c.from, c.to) << c.angles.ToString();
  }
}

TEST(FixedMatricesTest, TurnsAboutAnAxisLikeTheNamedRotations) {
  EXPECT_EQ(FixedMatrix4x3::CreateRotationFromAngleAxis(Fixed3::Right, 1), FixedMatrix4x3::CreateXRotation(1));
  EXPECT_EQ(FixedMatrix4x3::CreateRotationFromAngleAxis(Fixed3::Up, 1), FixedMatrix4x3::CreateYRotation(1));
  EXPECT_EQ(FixedMatrix4x3::CreateRotationFromAngleAxis(Fixed3::Forward, 1), FixedMatrix4x3::CreateZRotation(1));
  EXPECT_EQ(FixedMatrix4x3::CreateFromToRotation(Fixed3::Right, Fixed3::Up) * Fixed3::Right, Fixed3::Up);
  EXPECT_EQ(FixedMatrix4x3::CreateRotateTowards(Fixed3::Right, Fixed3::Up, -1), FixedMatrix4x3::CreateZRotation(-1));
}

TEST(FixedMatricesTest, LooksAlongADirection) {
  const FixedMatrix4x3 matrix = FixedMatrix4x3::CreateRotation(Fixed3::Right * 3);
  EXPECT_EQ(matrix, FixedMatrix4x3::CreateRotation(Fixed3::Back, Fixed3::Up, Fixed3::Right * 3));
  EXPECT_EQ(FixedMatrix4x3::CreateRotation(Fixed3::Up).Right(), Fixed3::Zero);
}

TEST(FixedMatricesTest, ReadsBackWhatItWasBuiltFrom) {
  const FixedMatrix4x3 matrix = FixedMatrix4x3::CreateTRS({1, 2, 3}, {0, QUARTER_TURN, 0}, {2, 2, 2});
  EXPECT_EQ(matrix.Position(), Fixed3(1, 2, 3));
  EXPECT_EQ(matrix.EulerAngles(), Fixed3(0, QUARTER_TURN, 0));
  EXPECT_EQ(matrix.Scale(), Fixed3(2, 2, 2));
  EXPECT_EQ(matrix.Forward(), Fixed3::Right);
  EXPECT_EQ(FixedMatrix4x3::Lerp(matrix, FixedMatrix4x3::Identity, -1), matrix);
}

TEST(FixedMatricesTest, Inverts) {
  const FixedMatrix3x2 flat = FixedMatrix3x2::CreateTRS({10, 20}, QUARTER_TURN, {2, 4});
  EXPECT_EQ(flat.Inverse() * flat, FixedMatrix3x2::Identity);
  const FixedMatrix4x3 matrix = FixedMatrix4x3::CreateTRS({1, 2, 3}, {QUARTER_TURN, 0, QUARTER_TURN}, {2, 4, 8});
  EXPECT_EQ(matrix.Inverse() * matrix, FixedMatrix4x3::Identity);

  const auto expectError = [](auto matrixWithoutInverse, const char* text) {
    try {
      matrixWithoutInverse.Inverse();
      ADD_FAILURE();
    } catch (const std::runtime_error& error) {
      EXPECT_STREQ(error.what(), text);
    }
  };
  expectError(FixedMatrix3x2::CreateScale({1, 0}), "[FixedMatrix3x2] Unable to create inverse!");
  expectError(FixedMatrix4x3::CreateScale({1, 0, 1}), "[FixedMatrix4x4] Unable to create inverse!");
}

TEST(FixedMatricesTest, PrintsColumnsAsLines) {
  EXPECT_EQ(FixedMatrix3x2::CreateTranslation({5, 6}).ToString(), "1.0 0.0 5.0\n0.0 1.0 6.0\n");
  EXPECT_EQ(FixedMatrix4x3::CreateTranslation({5, 6, 7}).ToString(),
            "1.0 0.0 0.0 5.0\n0.0 1.0 0.0 6.0\n0.0 0.0 1.0 7.0");
}

}  // namespace
}  // namespace game
