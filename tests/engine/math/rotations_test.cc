#include "engine/math/rotations.h"

#include <gtest/gtest.h>

namespace game {
namespace {

TEST(Rotations, TurnAboutZThenXThenY) {
  EXPECT_LT(glm::distance(FromEulerAngles({0, 90, 0}) * WORLD_FORWARD, WORLD_RIGHT), 1e-5f);
  EXPECT_LT(glm::distance(FromEulerAngles({90, 0, 0}) * WORLD_FORWARD, -WORLD_UP), 1e-5f);
  EXPECT_LT(glm::distance(FromEulerAngles({90, 90, 90}) * WORLD_RIGHT, WORLD_RIGHT), 1e-5f);
  for (const Vector3 angles : {Vector3(10, 200, 30), Vector3(320, 5, 350), Vector3(90, 40, 0), Vector3(0, 0, 0)}) {
    EXPECT_LT(glm::distance(ToEulerAngles(FromEulerAngles(angles)), angles), 0.01f) << angles.x;
  }
}

TEST(Rotations, LookAlongAnyDirection) {
  for (const Vector3 forward : {Vector3(1, 2, -3), WORLD_UP, -WORLD_UP, -WORLD_FORWARD}) {
    EXPECT_LT(glm::distance(LookRotation(forward) * WORLD_FORWARD, glm::normalize(forward)), 1e-5f);
  }
  EXPECT_NEAR((LookRotation({1, 2, -3}) * WORLD_RIGHT).y, 0, 1e-5f);
  EXPECT_EQ(LookRotation({0, 0, 0}), NO_ROTATION);
}

}  // namespace
}  // namespace game
