#pragma once

#include "engine/canvas/layout_group.h"

namespace game {

/// Puts the children below each other, and goes on in the next column where one is full. All columns are equally wide.
/// Empty children part groups. There are none at the top of a column.
///
///     ColumnsLayoutGroup: {columns: 4, spacing: [8, 4]}    # it has more columns if four aren't enough
class ColumnsLayoutGroup final : public LayoutGroup {
 public:
  void Describe(Fields& fields) override;
  void Arrange(Axis axis) override;

 private:
  struct Place {
    int Column;
    float Top;
    float Height;
  };

  LayoutSizes MeasureChildren(Axis) override { return {}; }
  std::vector<Place> FindPlaces() const;

  int columns_ = 1;
  Vector2 spacing_{0};
};

}  // namespace game
