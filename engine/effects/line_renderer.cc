/*
 * Turns a list of points into knots in the world's space for `RibbonRenderer`. New points or a
 * different matrix mark the ribbon as changed.
 */
#include "engine/effects/line_renderer.h"

#include <utility>

#include "engine/assets/codecs.h"
#include "engine/math/scalars.h"

namespace game {

void LineRenderer::Describe(Fields& fields) {
  RibbonRenderer::Describe(fields);
  fields.Add("points", points_);
  fields.Add("worldSpace", isInWorldSpace_);
}

void LineRenderer::SetPoints(std::span<const Vector3> points) {
  points_.assign(points.begin(), points.end());
  MarkChanged();
}

void LineRenderer::AddDrawCalls(DrawList& list) {
  const Matrix4 toWorld = isInWorldSpace_ ? Matrix4(1) : GetTransform().LocalToWorld();
  // `ListKnots` reads `toWorld_`, so the new matrix must be stored before the base class goes on.
  if (std::exchange(toWorld_, toWorld) != toWorld) MarkChanged();
  RibbonRenderer::AddDrawCalls(list);
}

void LineRenderer::ListKnots(std::vector<Knot>* knots) const {
  float length = 0;
  for (const Vector3 point : points_) {
    const Vector3 position = toWorld_ * Vector4(point, 1);
    if (!knots->empty()) length += glm::distance(knots->back().Position, position);
    knots->push_back({position, length});
  }
  // The total length is known only after the first loop. Knots at lengths 0, 2 and 8 get 0, 0.25
  // and 1.
  for (Knot& knot : *knots) knot.Along = Clamp01(knot.Along / length);
}

}  // namespace game
