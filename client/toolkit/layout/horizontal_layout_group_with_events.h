#pragma once

#include "engine/canvas/linear_layout_group.h"
#include "engine/core/signal.h"

//     HorizontalLayoutGroupWithEvents: {spacing: 8}      # the fields of a HorizontalLayoutGroup

namespace game {

class HorizontalLayoutGroupWithEvents final : public HorizontalLayoutGroup {
 public:
  void Arrange(Axis axis) override {
    HorizontalLayoutGroup::Arrange(axis);
    LayoutSetEvent.Raise(axis == HORIZONTAL);
  }

  /// After it has placed its children: with true for the horizontal pass, and then with false for the vertical one.
  Signal<bool> LayoutSetEvent;
};

}  // namespace game
