/*
 * Places children in equal cells. CountCells derives columns and rows from the constraint, and
 * both measuring and arranging build on it, except that a flexible grid guesses its width before
 * that is known.
 */
#include "engine/canvas/grid_layout_group.h"

#include <algorithm>
#include <cmath>

#include "engine/assets/codecs.h"
#include "engine/math/scalars.h"

namespace game {

void GridLayoutGroup::Describe(Fields& fields) {
  LayoutGroup::Describe(fields);
  fields.Add("cellSize", cellSize_);
  fields.Add("spacing", spacing_);
  fields.Add("constraint", constraint_);
  fields.Add("constraintCount", constraintCount_);
}

glm::ivec2 GridLayoutGroup::CountCells() const {
  const int children = static_cast<int>(LaidOutChildren().size());
  // Without this, the clamp below would get an upper bound of 0 under its lower bound of 1.
  if (children == 0) return {0, 0};
  // The small amount lets cells fit that only rounding errors would push out.
  const float fitting = std::floor((InnerSize(HORIZONTAL) + spacing_.x + 0.01f) / (cellSize_.x + spacing_.x));
  const int perLine =
      std::clamp(constraint_ == Constraint::Flexible ? RoundToInt(fitting) : constraintCount_, 1, children);
  // Rounds up: 7 children with 3 in each line make 3 lines.
  const int lines = (children + perLine - 1) / perLine;
  return constraint_ == Constraint::FixedRowCount ? glm::ivec2(lines, perLine) : glm::ivec2(perLine, lines);
}

float GridLayoutGroup::GetLength(Axis axis, int cells) const {
  // There is one gap fewer than cells: 3 cells of 90 with a spacing of 8 take 3 * 98 - 8 = 286.
  return cells == 0 ? 0 : static_cast<float>(cells) * (cellSize_[axis] + spacing_[axis]) - spacing_[axis];
}

LayoutSizes GridLayoutGroup::MeasureChildren(Axis axis) {
  if (axis == HORIZONTAL && constraint_ == Constraint::Flexible) {
    // Its width isn't known yet, so it asks for a square, and takes whatever it gets.
    const int side = RoundToInt(std::ceil(std::sqrt(static_cast<float>(LaidOutChildren().size()))));
    // Ten children ask for 4 columns, and for 1 at the least. Without children both lengths are 0.
    return {GetLength(axis, std::min(side, 1)), GetLength(axis, side), 1};
  }
  // For the height of a flexible grid, CountCells reads the inner width, so the horizontal axis
  // has to be arranged first.
  const float length = GetLength(axis, CountCells()[axis]);
  return {length, length, -1};
}

void GridLayoutGroup::Arrange(Axis axis) {
  const glm::ivec2 cells = CountCells();
  const float start = GetStartOffset(axis, GetLength(axis, cells[axis]));
  for (int i = 0; const Ref<RectTransform>& child : LaidOutChildren()) {
    // Child 4 lands in column 2, row 0 with two fixed rows, but in column 1, row 1 with three
    // columns.
    const glm::ivec2 cell = constraint_ == Constraint::FixedRowCount ? glm::ivec2(i / cells.y, i % cells.y)
                                                                     : glm::ivec2(i % cells.x, i / cells.x);
    const float position = start + static_cast<float>(cell[axis]) * (cellSize_[axis] + spacing_[axis]);
    // A null child is skipped but still uses up its cell.
    if (child) SetChildAlongAxis(*child, axis, position, cellSize_[axis]);
    ++i;
  }
}

}  // namespace game
