#include "engine/math/vector_math.h"

#include <gmock/gmock.h>

#include <stdexcept>

#include "tests/engine/math/matchers.h"

namespace game {
namespace {

TEST(VectorMath, AnglesInThePlaneArePositiveClockwise) {
  const struct {
    Vector2 To;
    float Signed, Full;
  } rows[] = {{{0, 3}, -90, 270}, {{0, -1}, 90, 90}, {{2, 0}, 0, 0}, {{-1, 0}, 180, 180}, {{0, 0}, 90, 90}};
  for (const auto& row : rows) {
    EXPECT_NEAR(glm::degrees(SignedAngle({1, 0}, row.To)), row.Signed, 1e-3f);
    EXPECT_NEAR(glm::degrees(FullAngle({1, 0}, row.To)), row.Full, 1e-3f);
  }
  EXPECT_THAT(Rotate({1, 2}, glm::radians(90.0f)), IsNear(Vector2(-2, 1)));
}

TEST(VectorMath, AnglesInSpaceTakeTheirSignFromTheNormalAndIgnoreDepth) {
  EXPECT_FLOAT_EQ(SignedAngle({1, 0, 0}, {1, 1, 5}, WORLD_FORWARD), 45);
  EXPECT_FLOAT_EQ(SignedAngle({1, 0, 0}, {0, 1, 0}, -WORLD_FORWARD), -90);
}

TEST(VectorMath, ProjectsOntoANormalOfAnyLength) {
  EXPECT_EQ(Project({3, 4}, {2, 0}), Vector2(3, 0));
  EXPECT_EQ(Project({3, 4}, {0, 0}), Vector2(0));
}

TEST(VectorMath, ClampsTheLengthWithTheMinimumFirst) {
  EXPECT_EQ(ClampMagnitude({0, 3, 0}, 1, 2), Vector3(0, 2, 0));
  EXPECT_EQ(ClampMagnitude({0, 0.5f, 0}, 1, 2), Vector3(0, 1, 0));
  EXPECT_EQ(ClampMagnitude({0, 1.5f, 0}, 1, 2), Vector3(0, 1.5f, 0));
  EXPECT_EQ(ClampMagnitude({0, 2.5f, 0}, 3, 2), Vector3(0, 3, 0));
  EXPECT_THROW(ClampMagnitude({0, 1e-6f, 0}, 1, 2), std::invalid_argument);
}

TEST(VectorMath, MovesStraightAndStopsAtTheTarget) {
  EXPECT_THAT(MoveTowards(Vector2(1, 1), Vector2(7, 9), 5), IsNear(Vector2(4, 5)));
  EXPECT_EQ(MoveTowards(Vector2(1, 1), Vector2(7, 9), 11), Vector2(7, 9));
}

}  // namespace
}  // namespace game
