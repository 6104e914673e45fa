/*
 * Builds a mesh of evenly spaced lines, and optionally of squares where they cross. `CountLines`
 * decides how many there are and `GetCrossing` where they lie, and both the lines and the squares
 * use these two, so they stay aligned.
 */
#include "client/toolkit/unused/grid.h"

#include <cmath>

#include "engine/assets/codecs.h"
#include "engine/canvas/rect_transform.h"
#include "engine/math/scalars.h"

namespace game {

void Grid::Describe(Fields& fields) {
  Graphic::Describe(fields);
  fields.Add("density", density_);
  fields.Add("thickness", thickness_);
}

glm::ivec2 Grid::CountLines() const {
  // Written as a negation so that NaN ends up here too.
  if (!(density_ >= 1)) return {0, 0};  // closer lines couldn't be told apart, and their number has no limit
  // Rounding up counts the line on the starting edge: a width of 90 at density 20 gives 5 lines,
  // at 0, 20, 40, 60 and 80. A width of 100 also gives 5, with none on the far edge.
  const Vector2 lines = glm::ceil(GetRectTransform(*this).Size() / density_);
  return {RoundToInt(lines.x), RoundToInt(lines.y)};
}

Rect Grid::GetCrossing(int column, int row) const {
  const Vector2 corner = GetRectTransform(*this).GetRect().Min() + Vector2(column, row) * density_;
  return {corner.x, corner.y, thickness_, thickness_};
}

void Grid::PopulateMesh(CanvasMesh& mesh) {
  const Rect rect = GetRectTransform(*this).GetRect();
  const Color32 color = ToColor32(GetColor());
  const glm::ivec2 lines = CountLines();
  for (int i = 0; i < lines.x; ++i) mesh.AddRect({GetCrossing(i, 0).x, rect.y, thickness_, rect.height}, color);
  for (int i = 0; i < lines.y; ++i) mesh.AddRect({rect.x, GetCrossing(0, i).y, rect.width, thickness_}, color);
}

void IntersectedGrid::Describe(Fields& fields) {
  Grid::Describe(fields);
  fields.Add("intersectionColor", intersectionColor_);
}

void IntersectedGrid::PopulateMesh(CanvasMesh& mesh) {
  // The lines go into the mesh first, so that the squares lie over them. There is one square for
  // each pair, so 5 columns and 3 rows add 15 to the 8 lines.
  Grid::PopulateMesh(mesh);
  const glm::ivec2 lines = CountLines();
  for (int column = 0; column < lines.x; ++column) {
    for (int row = 0; row < lines.y; ++row) mesh.AddRect(GetCrossing(column, row), ToColor32(intersectionColor_));
  }
}

}  // namespace game
