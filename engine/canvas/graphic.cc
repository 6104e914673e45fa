/*
 * Keeps a graphic's mesh, tint and material. Setters only mark what is stale and raise a change
 * count, and the mesh is made when GetMesh is next called. Disabling and enabling also mark the
 * layout.
 */
#include "engine/canvas/graphic.h"

#include <utility>

#include "engine/assets/codecs.h"
#include "engine/canvas/canvas_system.h"
#include "engine/canvas/enabled_components.h"
#include "engine/canvas/layout.h"
#include "engine/canvas/mesh_modifier.h"

namespace game {

void Graphic::Describe(Fields& fields) {
  fields.Add("color", color_);
  fields.Add("raycastTarget", isRaycastTarget_);
  fields.Add("material", material_);
}

void Graphic::SetColor(Color color) {
  if (std::exchange(color_, color) != color) SetVerticesDirty();
}

void Graphic::SetTint(Color tint) {
  if (std::exchange(tint_, tint) != tint) ++changeCount_;
}

void Graphic::SetSharedMaterial(Ref<Material> material) {
  // The same material still counts as a change while there is an own copy, because that copy has
  // to be dropped.
  if (material == material_ && !ownMaterial_) return;
  material_ = std::move(material);
  ownMaterial_.reset();
  SetMaterialDirty();
}

Material& Graphic::OwnMaterial() {
  if (!ownMaterial_) {
    // There is no own copy yet, so GetMaterial yields the shared material or the default to copy
    // from.
    ownMaterial_ = GetMaterial().Copy();
    SetMaterialDirty();
  }
  return *ownMaterial_;
}

const Material& Graphic::GetMaterial() const {
  if (ownMaterial_) return *ownMaterial_;
  return material_ ? *material_ : CanvasSystem::Current().DefaultMaterial();
}

void Graphic::SetVerticesDirty() {
  areVerticesDirty_ = true;
  ++changeCount_;
}

void Graphic::SetAllDirty() {
  SetVerticesDirty();
  // A disabled graphic can skip this, since OnEnabled marks everything again.
  if (IsActiveAndEnabled()) MarkLayoutDirty(*this);
}

const CanvasMesh& Graphic::GetMesh() {
  // The mark is cleared before the mesh is made. A mark set during the making therefore lasts
  // until the next call, and a mesh that failed is not tried again until something marks it.
  if (!std::exchange(areVerticesDirty_, false)) return mesh_;
  ++CanvasSystem::Current().Counted().Meshings;
  mesh_.Clear();
  try {
    PopulateMesh(mesh_);
    ForEachEnabled<MeshModifier>(Owner(), [this](MeshModifier& modifier, auto) { modifier.ModifyMesh(mesh_); });
    summary_ = Summarize(mesh_);
  } catch (...) {
    LogCurrentException(this, "meshing");
    // The error may have come halfway through, so the mesh and its summary are reset together to
    // agree.
    mesh_.Clear();
    summary_ = {};
  }
  return mesh_;
}

void Graphic::DropMesh() {
  mesh_.Clear();
  summary_ = {};
  areVerticesDirty_ = true;
}

void Graphic::PopulateMesh(CanvasMesh& mesh) { mesh.AddRect(GetRectTransform(*this).GetRect(), ToColor32(color_)); }

void Graphic::SetFixedSize(Vector2 size) {
  RectTransform& rect = GetRectTransform(*this);
  rect.SetAnchors(rect.AnchorMin(), rect.AnchorMin());
  rect.SetSizeDelta(size);
}

void Graphic::OnEnabled() {
  Owner().MarkSubtreeChanged();
  SetAllDirty();
}

void Graphic::OnDisabled() {
  Owner().MarkSubtreeChanged();
  MarkLayoutDirty(*this);
}

}  // namespace game
