#pragma once

#include <array>
#include <vector>

#include "engine/canvas/layout.h"

namespace game {

/// The base of the components that place their object's children.
class LayoutGroup : public LayoutComponent, public ILayoutElement, public ILayoutController {
 public:
  /// Where the children go if they don't fill it.
  enum class Alignment { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight };
  friend constexpr const char* EnumNames(Alignment) {
    return "TopLeft Top TopRight Left Center Right BottomLeft Bottom BottomRight";
  }

  void Describe(Fields& fields) override;

  /// Left, bottom, right, top.
  Vector4 Padding() const { return padding_; }
  void SetAlignment(Alignment alignment) { Change(alignment_, alignment); }

  void Measure(Axis axis) final;
  LayoutSizes GetLayoutSizes(Axis axis) final;
  bool ArrangesChildren() const final { return true; }

 protected:
  /// What the children need together, without the padding.
  virtual LayoutSizes MeasureChildren(Axis axis) = 0;

  /// The active children that don't ignore the layout, as of the running one.
  const std::vector<Ref<RectTransform>>& LaidOutChildren() const { return children_; }
  /// The result of `MeasureChildren`.
  const LayoutSizes& ChildrenSizes(Axis axis) const { return childrenSizes_[axis]; }
  /// Its own size without the padding.
  float InnerSize(Axis axis) const;
  /// How far from its left or top edge something of that size starts, by the padding and the alignment.
  float GetStartOffset(Axis axis, float size) const;
  /// `position` counts from its left or top edge.
  static void SetChildAlongAxis(RectTransform& child, Axis axis, float position, float size) {
    child.SetInsetAndSize(axis, position, size);
  }

  void OnChildrenChanged() override { OnFieldsAnimated(); }

 private:
  float PaddingSum(Axis axis) const { return padding_[axis] + padding_[axis + 2]; }

  Vector4 padding_{0};
  Alignment alignment_ = Alignment::TopLeft;
  std::vector<Ref<RectTransform>> children_;
  std::array<LayoutSizes, 2> childrenSizes_;
};

}  // namespace game
