#pragma once

#include "engine/canvas/layout_group.h"

namespace game {

/// Puts the children one after another. Each gets its minimum size first, then its preferred size as far as there is
/// room, and then its share of what is left.
///
///     VerticalLayoutGroup: {padding: 16, spacing: 8, expandWidth: true}
class LinearLayoutGroup : public LayoutGroup {
 public:
  void Describe(Fields& fields) override;

  void SetSpacing(float spacing) { Change(spacing_, spacing); }
  /// Makes every child flexible on that axis.
  void SetExpands(Axis axis, bool expands) { Change(expands_[axis], expands); }

  void Arrange(Axis axis) override;

 protected:
  explicit LinearLayoutGroup(Axis along) : along_(along) {}

  LayoutSizes MeasureChildren(Axis axis) override;

 private:
  LayoutSizes GetChildSizes(const RectTransform& child, Axis axis) const;
  void ArrangeAlong();
  void ArrangeAcross(Axis axis);

  Axis along_;
  float spacing_ = 0;
  bool controlsSize_[2] = {true, true};  // if not, children keep the size that they have, and are only moved
  bool expands_[2] = {};
};

/// From left to right.
class HorizontalLayoutGroup : public LinearLayoutGroup {
 public:
  HorizontalLayoutGroup() : LinearLayoutGroup(HORIZONTAL) {}
};

/// From top to bottom.
class VerticalLayoutGroup : public LinearLayoutGroup {
 public:
  VerticalLayoutGroup() : LinearLayoutGroup(VERTICAL) {}
};

}  // namespace game
