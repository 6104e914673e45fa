/*
 * Recolours a finished mesh by blending four corner colours over its bounds. The setters mark it
 * dirty only when a value really changes.
 */
#include "client/toolkit/effects/gradient.h"

#include <utility>

#include "engine/assets/codecs.h"
#include "engine/math/scalars.h"

namespace game {

void Gradient::Describe(Fields& fields) {
  fields.Add("topLeft", corners_.TopLeft);
  fields.Add("topRight", corners_.TopRight);
  fields.Add("bottomLeft", corners_.BottomLeft);
  fields.Add("bottomRight", corners_.BottomRight);
  fields.Add("uRange", uRange_);
  fields.Add("vRange", vRange_);
}

void Gradient::ModifyMesh(CanvasMesh& mesh) {
  if (mesh.Indices.empty()) return;
  // Starts from a used vertex, as an empty rectangle would pull the origin into the bounds.
  // Vertices without an index don't count either.
  const Vector2 first = mesh.Vertices.at(mesh.Indices[0]).Position;
  Rect bounds = Rect::FromMinMax(first, first);
  for (const uint32_t index : mesh.Indices) bounds = Encapsulate(bounds, mesh.Vertices.at(index).Position);

  for (CanvasVertex& vertex : mesh.Vertices) {
    const Vector2 place = GetCoordinate(bounds, vertex.Position);
    const float u = Lerp(uRange_[0], uRange_[1], place.x);
    const Color top = Lerp(corners_.TopLeft, corners_.TopRight, u);
    const Color bottom = Lerp(corners_.BottomLeft, corners_.BottomRight, u);
    // Replaces the vertex's own tint, alpha included. With a vRange of 0 to 0.5, the upper edge
    // gets the colour halfway between bottom and top.
    vertex.Tint = ToColor32(Lerp(bottom, top, Lerp(vRange_[0], vRange_[1], place.y)));
  }
}

void Gradient::SetCorners(const CornerColors& corners) {
  if (std::exchange(corners_, corners) != corners) SetDirty();
}

void Gradient::SetRanges(Vector2 uRange, Vector2 vRange) {
  if (uRange == uRange_ && vRange == vRange_) return;
  uRange_ = uRange;
  vRange_ = vRange;
  SetDirty();
}

}  // namespace game
