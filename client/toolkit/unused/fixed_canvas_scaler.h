#pragma once

#include "engine/canvas/canvas_scaler.h"

//     FixedCanvasScaler: {scale: 0.8, minimumWidth: 4.5, maximumWidth: 9.4}      # widths in inches

namespace game {

/// A `CanvasScaler` with a further factor for the screen's physical size: 1 up to the minimum width, and `scale` from
/// the maximum width on.
class FixedCanvasScaler final : public CanvasScaler {
 public:
  void Describe(Fields& fields) override;

  float GetPhysicalScale() const;
  float ComputeScaleFactor(Vector2 screenSize) const override {
    return GetPhysicalScale() * CanvasScaler::ComputeScaleFactor(screenSize);
  }

 private:
  float scale_ = 1;
  float minimumWidth_ = 4.5f;
  float maximumWidth_ = 9.4f;
};

}  // namespace game
