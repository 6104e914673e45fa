#pragma once

#include "client/toolkit/effects/gradient.h"

namespace game {

/// A gradient that is spread over the parent's rectangle, so that siblings show one gradient together.
///
///     LocalRectGradient: {topLeft: "#FFF0B0", bottomRight: "#F5901A"}
class LocalRectGradient final : public Gradient {
 private:
  void OnFrame() override;
};

}  // namespace game
