#pragma once

#include "engine/canvas/layout.h"

namespace game {

/// Asks for sizes in place of the object's other components. Each is a width and a height, and -1 leaves one to them.
///
///     LayoutElement: {preferred: [-1, 60], flexible: [1, 0]}
class LayoutElement final : public LayoutComponent, public ILayoutElement {
 public:
  void Describe(Fields& fields) override;

  Vector2 Min() const { return min_; }
  void SetMin(Vector2 size) { Change(min_, size); }
  Vector2 Preferred() const { return preferred_; }
  void SetPreferred(Vector2 size) { Change(preferred_, size); }
  Vector2 Flexible() const { return flexible_; }
  void SetFlexible(Vector2 shares) { Change(flexible_, shares); }
  /// Whether the group above leaves its object alone.
  bool IgnoresLayout() const { return ignoresLayout_; }
  void SetIgnoreLayout(bool ignores) { Change(ignoresLayout_, ignores); }

  LayoutSizes GetLayoutSizes(Axis axis) override { return {min_[axis], preferred_[axis], flexible_[axis]}; }
  int LayoutPriority() const override { return 1; }

 private:
  Vector2 min_{-1};
  Vector2 preferred_{-1};
  Vector2 flexible_{-1};
  bool ignoresLayout_ = false;
};

}  // namespace game
