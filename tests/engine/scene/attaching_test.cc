#include "engine/scene/transform.h"
#include "tests/engine/math/matchers.h"
#include "tests/engine/test_app.h"

namespace game {
namespace {

TEST(AttachingTest, AnAttachedObjectSitsOnItsParentAndKeepsItsSize) {
  TestApp app({{"unit.yaml", R"(
/Axe: {Transform: {position: [1, 2, 3], rotation: [40, 0, 0]}, AttachToSceneObject: {parent: Hand}}
/Hand: {Transform: {position: [5, 0, 0], rotation: [0, 90, 0], scale: 2}})"}});
  const Transform& axe = app.Spawn("unit")->FindChild("Hand/Axe")->GetTransform();
  EXPECT_THAT(axe.Position(), IsNear(Vector3(5, 0, 0)));
  EXPECT_THAT(axe.Forward(), IsNear(WORLD_RIGHT));
  EXPECT_THAT(axe.WorldScale(), IsNear(Vector3(1)));
}

TEST(AttachingTest, ObjectsAreSpawnedAtBonesByNameOrPathElseAtTheRoot) {
  TestApp app({{"hat.yaml", "Transform: {position: 9}"}, {"unit.yaml", R"(
SpawnSceneObjects:
  objects:
    - {sceneObject: hat.yaml, rootBone: Head, positionOffset: [0, 1, 0], rotationOffset: [0, 90, 0], scale: 2}
    - {rootBone: Head}
    - {sceneObject: hat.yaml, rootBone: Body/Hand}
    - {sceneObject: hat.yaml, rootBone: Tail}
/Body: {/Head: {}, /Hand: {}})"}});
  const Ref<SceneObject> unit = app.Spawn("unit");
  const Transform& hat = unit->FindChild("Body/Head/hat")->GetTransform();
  EXPECT_THAT(hat.TransformPoint(WORLD_FORWARD), IsNear(Vector3(2, 1, 0)));
  EXPECT_TRUE(unit->FindChild("Body/Hand/hat"));
  EXPECT_EQ(unit->FindChild("hat")->GetTransform().Position(), Vector3(0));
}

}  // namespace
}  // namespace game
