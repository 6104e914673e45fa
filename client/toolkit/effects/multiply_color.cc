#include "client/toolkit/effects/multiply_color.h"

#include "engine/assets/codecs.h"

namespace game {

void MultiplyColor::Describe(Fields& fields) { fields.Add("color", color_); }

void MultiplyColor::ModifyMesh(CanvasMesh& mesh) {
  for (CanvasVertex& vertex : mesh.Vertices) vertex.Tint = ToColor32(ToColor(vertex.Tint) * color_);
}

void MultiplyColor::SetColor(Color color) {
  color_ = color;
  SetDirty();
}

}  // namespace game
