/*
 * Chooses the material a component draws with and hands its mesh to the draw list. `MeshRenderer`
 * does so only if its bounds are visible to that list.
 */
#include "engine/graphics/renderer.h"

#include <utility>

#include "engine/assets/codecs.h"

namespace game {

void Renderer::Describe(Fields& fields) {
  fields.Add("material", material_);
  fields.Add("properties", properties_);
  fields.Add("sortingOrder", sortingOrder_);
}

void Renderer::SetSharedMaterial(Ref<Material> material) {
  // Handing back its own copy changes nothing; going on would drop the very material that was
  // passed in.
  if (ownMaterial_ && material.Get() == ownMaterial_.get()) return;
  material_ = std::move(material);
  ownMaterial_.reset();
}

Material& Renderer::OwnMaterial() {
  if (!ownMaterial_) ownMaterial_ = material_->Copy();
  return *ownMaterial_;
}

// The list gets the addresses of the mesh, the material and the component's own values, not
// copies.
void Renderer::AddMesh(DrawList& list, const Mesh& mesh, const Matrix4& toWorld, Vector3 center) const {
  const Material* material = DrawnMaterial();
  if (material)
    list.Add({.Geometry = &mesh, .Look = material, .ToWorld = toWorld, .Own = &properties_}, center, sortingOrder_);
}

void MeshRenderer::Describe(Fields& fields) {
  Renderer::Describe(fields);
  fields.Add("mesh", mesh_);
}

// Without a mesh, these are default bounds moved by the transform.
Bounds MeshRenderer::WorldBounds() const {
  return TransformBounds(GetTransform().LocalToWorld(), mesh_ ? mesh_->GetBounds() : Bounds{});
}

void MeshRenderer::AddDrawCalls(DrawList& list) {
  const Bounds bounds = WorldBounds();
  if (mesh_ && list.IsVisible(bounds)) AddMesh(list, *mesh_, GetTransform().LocalToWorld(), bounds.Center());
}

}  // namespace game
