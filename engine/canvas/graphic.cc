#include "engine/canvas/graphic.h"

#include <utility>

#include "engine/assets/codecs.h"
#include "engine/canvas/layout.h"

namespace game {

void Graphic::Describe(Fields& fields) {
  fields.Add("color", color_);
  fields.Add("raycastTarget", isRaycastTarget_);
}

void Graphic::SetColor(Color color) {
  if (std::exchange(color_, color) != color) SetVerticesDirty();
}

const CanvasMesh& Graphic::GetMesh() {
  if (std::exchange(areVerticesDirty_, false)) {
    mesh_.Clear();
    PopulateMesh(mesh_);
  }
  return mesh_;
}

void Graphic::PopulateMesh(CanvasMesh& mesh) { mesh.AddRect(GetRectTransform(*this).GetRect(), ToColor32(color_)); }

void Graphic::OnEnabled() {
  SetVerticesDirty();
  MarkLayoutDirty(*this);
}

void Graphic::OnDisabled() { MarkLayoutDirty(*this); }

}  // namespace game
