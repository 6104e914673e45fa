#include "engine/math/rotations.h"

#include <gmock/gmock.h>

#include "tests/engine/math/matchers.h"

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

TEST(Rotations, TurnFromOneDirectionToAnyOther) {
  for (const Vector3 to : {Vector3(1, 2, -3), WORLD_FORWARD, -WORLD_FORWARD}) {
    EXPECT_THAT(FromToRotation({0, 0, 4}, to) * WORLD_FORWARD, IsNear(glm::normalize(to)));
  }
  EXPECT_EQ(FromToRotation(WORLD_UP, Vector3(0)), NO_ROTATION);
}

TEST(Rotations, BlendTheShorterWay) {
  const Quaternion from = FromEulerAngles({0, 340, 0});
  const Quaternion to = FromEulerAngles({0, 60, 0});
  EXPECT_THAT(ToEulerAngles(Lerp(from, to, 0.5f)), IsNear(Vector3(0, 20, 0)));
  EXPECT_THAT(ToEulerAngles(Lerp(from, to, 3)), IsNear(Vector3(0, 60, 0)));
}

TEST(Rotations, SlerpTurnsAndStretchesVectorsEvenly) {
  EXPECT_THAT(Slerp({1, 0, 0}, {0, 4, 0}, 1 / 3.0f), IsNear(Vector3(1.732f, 1, 0)));
  EXPECT_THAT(Slerp({1, 0, 0}, {3, 0, 0}, 0.5f), IsNear(Vector3(2, 0, 0)));
  EXPECT_THAT(Slerp({0, 0, 0}, {3, 0, 0}, 0.5f), IsNear(Vector3(1.5f, 0, 0)));
  const Vector3 sideways = Slerp(WORLD_FORWARD, -WORLD_FORWARD, 0.5f);
  EXPECT_NEAR(glm::length(sideways), 1, 1e-5f);
  EXPECT_NEAR(sideways.z, 0, 1e-5f);
}

}  // namespace
}  // namespace game
