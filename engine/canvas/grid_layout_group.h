#pragma once

#include "engine/canvas/layout_group.h"

namespace game {

/// Puts the children into cells of one size, from the top left. It fills row after row, unless the number of rows is
/// fixed: then it fills column after column.
///
///     GridLayoutGroup: {cellSize: [90, 110], spacing: 8, constraint: FixedColumnCount, constraintCount: 4}
class GridLayoutGroup final : public LayoutGroup {
 public:
  /// A flexible grid has as many columns as fit into its width.
  enum class Constraint { Flexible, FixedColumnCount, FixedRowCount };
  friend constexpr const char* EnumNames(Constraint) { return "Flexible FixedColumnCount FixedRowCount"; }

  void Describe(Fields& fields) override;

  int ConstraintCount() const { return constraintCount_; }

  void Arrange(Axis axis) override;

 private:
  LayoutSizes MeasureChildren(Axis axis) override;

  /// The numbers of columns and of rows that hold a child.
  glm::ivec2 CountCells() const;
  float GetLength(Axis axis, int cells) const;

  Vector2 cellSize_{100};
  Vector2 spacing_{0};
  Constraint constraint_ = Constraint::Flexible;
  int constraintCount_ = 2;
};

}  // namespace game
