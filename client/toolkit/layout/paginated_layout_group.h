#pragma once

#include <algorithm>

#include "engine/canvas/layout_group.h"

//     PaginatedLayoutGroup: {columns: 4, rows: 2, cellSize: [120, 150], cellSpacing: 10, pageSpacing: 40, padding: 20}
//
// With a `minCellHeight`, there are as many rows as that leaves room for.
// Where the cell size is 0, the cells are as large as it takes for one page with the padding to fill the parent.

namespace game {

/// Puts the children row by row into the grids of pages that lie side by side.
class PaginatedLayoutGroup final : public LayoutGroup {
 public:
  void Describe(Fields& fields) override;
  void Arrange(Axis axis) override;

  /// The one in effect.
  Vector2 CellSize() const;
  void SetCellSize(Vector2 size) { Change(cellSize_, size); }
  Vector2 CellSpacing() const { return cellSpacing_; }
  float PageSpacing() const { return pageSpacing_; }
  int Columns() const { return std::max(columns_, 1); }
  int Rows() const;

  int ElementsPerPage() const { return Columns() * Rows(); }
  /// As of the last layout.
  int NumberOfPages() const;
  float PageWidth() const { return PageSize().x; }

 private:
  LayoutSizes MeasureChildren(Axis axis) override;
  /// A layout isn't told when the parent changes its size.
  void OnLateFrame() override { Change(knownCellSize_, CellSize()); }

  /// What the padding leaves of the parent.
  Vector2 Room() const;
  Vector2 PageSize() const { return (CellSize() + cellSpacing_) * Vector2(Columns(), Rows()) - cellSpacing_; }

  Vector2 cellSize_{100};
  Vector2 cellSpacing_{0};
  float pageSpacing_ = 0;
  int columns_ = 2;
  int rows_ = 2;
  float minCellHeight_ = 0;
  Vector2 knownCellSize_{0};
};

}  // namespace game
