/*
 * Lays the children out on equal grids, one per page, with the pages in a row. The room inside the
 * parent gives the number of rows, that gives the cell size, and that the page size, from which
 * both MeasureChildren and Arrange work, so the two agree.
 */
#include "client/toolkit/layout/paginated_layout_group.h"

#include "engine/assets/codecs.h"

namespace game {

void PaginatedLayoutGroup::Describe(Fields& fields) {
  LayoutGroup::Describe(fields);
  fields.Add("cellSize", cellSize_);
  fields.Add("cellSpacing", cellSpacing_);
  fields.Add("pageSpacing", pageSpacing_);
  fields.Add("columns", columns_);
  fields.Add("rows", rows_);
  fields.Add("minCellHeight", minCellHeight_);
}

Vector2 PaginatedLayoutGroup::Room() const {
  const Vector4 padding = Padding();
  return GetRectTransform(*this).ParentRect().Size() - Vector2(padding[0] + padding[2], padding[1] + padding[3]);
}

int PaginatedLayoutGroup::Rows() const {
  // Each row but the last has a gap below it, so one gap is added before dividing: a room of 320,
  // a minimum of 100 and gaps of 10 give 330 / 110 = 3 rows.
  const float rows = (Room().y + cellSpacing_.y) / (minCellHeight_ + cellSpacing_.y);
  return std::max(minCellHeight_ > 0 ? static_cast<int>(rows) : rows_, 1);
}

Vector2 PaginatedLayoutGroup::CellSize() const {
  const Vector2 filling = glm::max((Room() + cellSpacing_) / Vector2(Columns(), Rows()) - cellSpacing_, 0.0f);
  return {cellSize_.x > 0 ? cellSize_.x : filling.x, cellSize_.y > 0 ? cellSize_.y : filling.y};
}

int PaginatedLayoutGroup::NumberOfPages() const {
  // Rounds up: 9 children at 8 per page give (9 + 7) / 8 = 2, and none give 0.
  return (static_cast<int>(LaidOutChildren().size()) + ElementsPerPage() - 1) / ElementsPerPage();
}

LayoutSizes PaginatedLayoutGroup::MeasureChildren(Axis axis) {
  // The last page has no gap after it. Without pages, that would leave a negative width.
  const float width = std::max(static_cast<float>(NumberOfPages()) * (PageWidth() + pageSpacing_) - pageSpacing_, 0.0f);
  const float size = axis == HORIZONTAL ? width : PageSize().y;
  return {size, size, -1};
}

void PaginatedLayoutGroup::Arrange(Axis axis) {
  const Vector2 corner(Padding()[0], Padding()[3]), cellSize = CellSize();
  const Vector2 pageStep(PageWidth() + pageSpacing_, 0);
  for (int i = 0; const Ref<RectTransform>& child : LaidOutChildren()) {
    const auto page = static_cast<float>(i / ElementsPerPage());
    // With 4 columns and 2 rows, child 13 is on page 1 in column 1 and row 1. An empty reference
    // still uses up its cell.
    const Vector2 cell(i % Columns(), i % ElementsPerPage() / Columns());
    const Vector2 position = corner + page * pageStep + cell * (cellSize + cellSpacing_);
    if (child) SetChildAlongAxis(*child, axis, position[axis], cellSize[axis]);
    ++i;
  }
}

}  // namespace game
