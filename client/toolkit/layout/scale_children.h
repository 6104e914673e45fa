//     ScaleChildren: {height: 632, max: 1.4}

#pragma once

#include "engine/canvas/layout.h"

namespace game {

/// Where there is more room than the children were designed for, as on a tablet, it draws them larger.
class ScaleChildren final : public LayoutComponent, public ILayoutController {
 public:
  void Describe(Fields& fields) override;

  void Arrange(Axis axis) override;
  bool ArrangesChildren() const override { return true; }

 private:
  float height_ = 0;  // at which they keep their size
  float max_ = 2;
};

}  // namespace game
