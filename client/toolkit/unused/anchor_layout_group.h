#pragma once

#include "engine/canvas/layout_group.h"

//     AnchorLayoutGroup: {direction: Down, defaultWeight: 1}
//     /Header: {RectTransform: {}}
//     /Body: {LayoutElement: {flexible: 3}}      # three times as high

namespace game {

/// Shares its rectangle among the children by weight. It sets only their anchors, so their offsets are their margins.
class AnchorLayoutGroup final : public LayoutGroup {
 public:
  /// The first child lies at the left, right, bottom or top edge, in this order.
  enum class Direction { Left, Right, Up, Down };
  friend constexpr const char* EnumNames(Direction) { return "Left Right Up Down"; }

  void Describe(Fields& fields) override;
  void Arrange(Axis axis) override;

 private:
  LayoutSizes MeasureChildren(Axis) override { return {}; }

  float GetWeight(const RectTransform& child) const;
  /// For a child that reaches from one share of the whole to another.
  Anchors GetAnchor(float from, float to) const;

  float defaultWeight_ = 1;
  Direction direction_ = Direction::Left;
};

}  // namespace game
