// Merges the `MeshRenderer`s below it into one for each material, to save draw calls. Models need none of this: they
// are merged when they are built.
//
//     MeshMerger:
//       mergeOnAwake: true
//       delayedMerge: 0          # seconds
//       turnIntoSkinned: false   # with this the parts can still move, because each becomes a bone
//       mergeTag: ""             # a skinned merge first gathers all objects with this tag
#pragma once

#include <span>
#include <string>
#include <vector>

#include "engine/graphics/renderer.h"

namespace game {

/// Draws a mesh of which each vertex follows one transform. It moves the vertices itself, so any material will do.
class SkinnedMeshRenderer final : public Renderer {
 public:
  /// The mesh has a bind pose for each of the bones.
  void SetSkin(MeshData mesh, std::vector<Ref<Transform>> bones);
  const MeshData& SharedMesh() const { return rest_; }
  const std::vector<Ref<Transform>>& Bones() const { return bones_; }

  Bounds WorldBounds() const override { return GetPosed().GetBounds(); }
  void AddDrawCalls(DrawList& list) override;

 private:
  /// In the world's space.
  const Mesh& GetPosed() const;

  MeshData rest_;
  std::vector<Ref<Transform>> bones_;
  mutable Owned<Mesh> posed_;
  mutable std::vector<Matrix4> posedWith_;
};

class MeshMerger final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  /// Moves the targets under the parent. Then it replaces all meshes below that, also inactive ones, by new roots in
  /// the world's space, and deactivates their objects.
  static void OptimizeAnimatedObjects(SceneObject& parent, std::span<const Ref<SceneObject>> targetList = {});

 private:
  void OnCreated() override;
  void Merge();
  static void Combine(std::span<const Ref<MeshRenderer>> renderers);

  bool mergeOnAwake_ = false;
  bool turnIntoSkinned_ = false;
  float delayedMerge_ = 0;
  std::string mergeTag_;
};

class SkinnedMeshMerger {
 public:
  // The limits of one merged mesh.
  static constexpr size_t MAX_VERTICES = 65000;
  static constexpr size_t MAX_BONES = 256;

  explicit SkinnedMeshMerger(SceneObject& parent) : parent_(parent) {}

  /// Moves the targets under the parent, and replaces all active renderers of meshes below that by new children of it.
  /// A mesh beyond the limits stays as it is.
  void OptimizeAnimatedObjects(std::span<const Ref<SceneObject>> targetList = {});

 private:
  static void TransformIntoSkinnedMesh(MeshRenderer& renderer);
  void Combine(std::span<const Ref<SkinnedMeshRenderer>> renderers);

  SceneObject& parent_;
};

}  // namespace game
