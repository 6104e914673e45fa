#pragma once

#include "engine/graphics/draw_list.h"
#include "engine/graphics/mesh_surface.h"
#include "engine/scene/hierarchy.h"

namespace game {

/// The base of the components that draw a mesh with a material.
class Renderer : public Drawable, public IMeshBounds {
 public:
  void Describe(Fields& fields) override;

  /// The material that it shares with others. Changing that changes all of them.
  const Ref<Material>& SharedMaterial() const { return material_; }
  /// This drops its own copy.
  void SetSharedMaterial(Ref<Material> material);
  /// A copy of the shared material, which is made at the first call and drawn from then on. Throws if it has none.
  Material& OwnMaterial();
  /// Values and keywords on top of the material's. They are cheaper than a copy of it.
  Properties& Values() { return properties_; }

  /// Among transparent things, a higher order is drawn later, whatever the distance.
  int SortingOrder() const { return sortingOrder_; }
  void SetSortingOrder(int order) { sortingOrder_ = order; }

 protected:
  /// Its own copy if it has one, or else the shared material. Null if it has neither.
  const Material* DrawnMaterial() const { return ownMaterial_ ? ownMaterial_.get() : material_.Get(); }
  /// For `AddDrawCalls`. Does nothing without a material.
  void AddMesh(DrawList& list, const Mesh& mesh, const Matrix4& toWorld, Vector3 center) const;

 private:
  Ref<Material> material_;
  Owned<Material> ownMaterial_;
  Properties properties_;
  int sortingOrder_ = 0;
};

/// Draws a mesh that doesn't bend.
class MeshRenderer final : public Renderer, public IMeshSurface {
 public:
  void Describe(Fields& fields) override;

  const Ref<Mesh>& GetMesh() const { return mesh_; }
  void SetMesh(Ref<Mesh> mesh) { mesh_ = std::move(mesh); }

  Bounds WorldBounds() const override;
  void AddDrawCalls(DrawList& list) override;
  const Mesh* SurfaceMesh() const override { return mesh_.Get(); }
  Vector3 VertexInWorld(size_t index) const override {
    return GetTransform().TransformPoint(mesh_->Data().Positions.at(index));
  }

 private:
  Ref<Mesh> mesh_;
};

}  // namespace game
