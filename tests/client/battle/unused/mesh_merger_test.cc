#include "client/battle/unused/mesh_merger.h"

#include "tests/client/battle/effects/effect_app.h"

namespace game {
namespace {

class MeshMergerTest : public testing::Test {
 protected:
  /// Adds a child at the next whole x, with a mesh of that many vertices at its origin.
  Ref<SceneObject> AddPart(const char* material, size_t vertices) {
    MeshData& mesh = meshes.emplace_back(CreateAsset<Mesh>())->Edit();
    mesh.Positions.assign(vertices, Vector3(0));
    mesh.Indices = {0, 0, 0};
    const Ref<SceneObject> part = SceneObject::Create("Part", app.Root.Get());
    part->GetTransform().SetPosition({meshes.size(), 0, 0});
    const Ref<MeshRenderer> renderer = part->AddComponent<MeshRenderer>();
    renderer->SetMesh(meshes.back().get());
    renderer->SetSharedMaterial(app.Load<Material>(material));
    return part;
  }

  EffectApp app{
      {{"a.yaml", "Material: {shader: shaders/effect.shader}"},
       {"b.yaml", "use: a.yaml"},
       {"skinned.yaml", "MeshMerger: {mergeOnAwake: true, turnIntoSkinned: true, mergeTag: Part, delayedMerge: 1}"},
       {"scene.yaml", "Transform: {position: [0, 9, 0]}"}}};
  std::vector<Owned<Mesh>> meshes;
};

TEST_F(MeshMergerTest, MakesOneMeshInTheWorldsSpaceForEachMaterial) {
  for (const char* material : {"a.yaml", "b.yaml", "a.yaml"}) AddPart(material, 2);
  meshes[2]->Edit().Colors.assign(2, {1, 2, 3, 4});
  MeshMerger::OptimizeAnimatedObjects(*app.Root);

  const auto merged = app->GetScene().FindComponents<MeshRenderer>();
  ASSERT_EQ(merged.size(), 2u);
  EXPECT_EQ(merged[1]->Owner().Name(), "b.yaml");
  const MeshData& mesh = merged[0]->GetMesh()->Data();
  EXPECT_THAT(mesh.Indices, testing::ElementsAre(0, 0, 0, 2, 2, 2));
  EXPECT_THAT(merged[0]->VertexInWorld(2), IsAt({3, 0, 0}));
  EXPECT_THAT(mesh.Colors,
              testing::ElementsAre(ToColor32(WHITE), ToColor32(WHITE), Color32{1, 2, 3, 4}, Color32{1, 2, 3, 4}));
}

TEST_F(MeshMergerTest, SkinnedPartsStillMoveAndLargeGroupsAreSplit) {
  std::vector<Ref<SceneObject>> parts;
  for (const size_t vertices : {32500u, 32500u, 1u, 65001u}) parts.push_back(AddPart("a.yaml", vertices));
  for (const Ref<SceneObject>& part : parts) part->SetTag("Part");
  const Ref<SceneObject> merger = app.Spawn("skinned.yaml");
  EXPECT_TRUE(merger->Children().empty());
  app.Pass(1.1);

  const auto merged = merger->GetComponentsInChildren<SkinnedMeshRenderer>();
  ASSERT_EQ(merged.size(), 2u);
  EXPECT_EQ(merged[0]->SharedMesh().Positions.size(), 1u);
  EXPECT_TRUE(parts[3]->GetComponent<MeshRenderer>()) << "too large to merge";
  EXPECT_THAT(merged[1]->WorldBounds().Max, IsAt({2, 0, 0}));
  parts[1]->GetTransform().SetPosition({7, 0, 0});
  EXPECT_THAT(merged[1]->WorldBounds().Min, IsAt({1, 0, 0}));
  EXPECT_THAT(merged[1]->WorldBounds().Max, IsAt({7, 0, 0}));
}

}  // namespace
}  // namespace game
