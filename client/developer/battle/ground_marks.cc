#include "client/developer/battle/ground_marks.h"

#include "client/battle/effects/material_utils.h"
#include "engine/effects/immediate_drawing.h"
#include "engine/math/swizzles.h"

namespace game {

void GroundMarks::AddSquare(Vector2 center, float size, Color color) {
  AddBand(center - Vector2(size / 2, 0), center + Vector2(size / 2, 0), size, color);
}

void GroundMarks::AddBand(Vector2 from, Vector2 to, float width, Color color) {
  const Vector2 way = to - from;
  const float length = glm::length(way);
  if (length == 0) return;
  const Vector3 side = X0Y(Vector2(-way.y, way.x) * (width / 2 / length));
  marks_.push_back({{X0Y(from) + side, X0Y(to) + side, X0Y(to) - side, X0Y(from) - side}, color});
}

void GroundMarks::Draw() const {
  ImmediateDrawing& drawing = ImmediateDrawing::Current();
  drawing.SetPass(MaterialUtils::BlendInfrontMaterial());
  drawing.Begin(ImmediateDrawing::Mode::Quads);
  for (const Mark& mark : marks_) {
    drawing.SetColor(mark.Tint);
    for (const Vector3 corner : mark.Corners) drawing.AddVertex(corner);
  }
  drawing.End();
}

}  // namespace game
