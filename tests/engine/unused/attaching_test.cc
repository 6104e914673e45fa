/*
 * Checks where attached things end up: an object hung on a parent, objects spawned at named bones,
 * and particles emitted from a model's mesh. Each test spawns a unit from inline YAML, so the
 * expected numbers follow from the YAML above them.
 */
#include "engine/effects/particle_system.h"
#include "engine/scene/transform.h"
#include "tests/engine/math/matchers.h"
#include "tests/engine/screen_app.h"

namespace game {
namespace {

TEST(AttachingTest, AnAttachedObjectSitsOnItsParentAndKeepsItsSize) {
  TestApp app({{"unit.yaml", R"(
/Axe: {Transform: {position: [1, 2, 3], rotation: [40, 0, 0]}, AttachToSceneObject: {parent: Hand}}
/Hand: {Transform: {position: [5, 0, 0], rotation: [0, 90, 0], scale: 2}})"}});
  const Transform& axe = app.Spawn("unit")->FindChild("Hand/Axe")->GetTransform();
  EXPECT_THAT(axe.Position(), IsNear(Vector3(5, 0, 0)));
  // The hand's quarter turn about y points forward to the right, and the axe's own tilt of 40
  // degrees is gone. Its world scale stays 1 under a parent scaled by 2.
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
  // The forward point is scaled to 2, turned to the right and raised by the offset, which gives
  // (2, 1, 0). The 9 from hat.yaml plays no part.
  EXPECT_THAT(hat.TransformPoint(WORLD_FORWARD), IsNear(Vector3(2, 1, 0)));
  EXPECT_TRUE(unit->FindChild("Body/Hand/hat"));
  EXPECT_EQ(unit->FindChild("hat")->GetTransform().Position(), Vector3(0));
}

TEST(AttachingTest, ObjectsAndParticlesFindTheBonesOfAModel) {
  ScreenApp app({{"hat.yaml", "{}"},
                 {"cube.model", "{bones: {Lid: {}}, parts: [{box: [1, 1, 1], color: '#FFFFFF'}]}"},
                 {"unit.yaml", R"(
SpawnSceneObjects: {objects: [{sceneObject: hat.yaml, rootBone: Lid}]}
ParticleSystem: {shape: {form: Mesh, renderer: Model}}
/Model: {ModelRenderer: {model: cube.model}})"}},
                {40, 40}, Draws::Never);
  const Ref<SceneObject> unit = app.Spawn("unit");
  SceneObject& bone = *unit->FindDescendant("hat")->Parent();
  EXPECT_EQ(bone.Name(), "Lid");

  bone.GetTransform().SetPosition({0, 10, 0});
  const Ref<ParticleSystem> system = unit->GetComponent<ParticleSystem>();
  system->Emit(20);
  ASSERT_EQ(system->Particles().size(), 20u);
  for (const Particle& particle : system->Particles()) {
    // Points on a unit cube are 0.5 (middle of a face) to 0.87 (corner) from its centre. A mesh
    // that ignored the moved bone would give distances near 10.
    EXPECT_NEAR(glm::distance(particle.Position, Vector3(0, 10, 0)), 0.68, 0.19);
  }
}

}  // namespace
}  // namespace game
