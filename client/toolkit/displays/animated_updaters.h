// An updater on a display's object animates `UpdateData`. This one makes the element seem to turn over:
//
//     AnimatedScaleUpdater:
//       duration: 0.5                  # seconds, whatever the time scale
//       swapTime: 0.5                  # the share of it after which the new datum appears
//       animationCurve: [1, 0, 1]      # the horizontal scale
#pragma once

#include "client/toolkit/object_display.h"
#include "engine/animation/curve.h"

namespace game {

class BaseAnimatedUpdater : public SceneComponent, public IObjectDisplayUpdater {
 public:
  void Describe(Fields& fields) override;
  Routine Update(std::function<void()> swapCallback) override;

 protected:
  /// Draws one moment of the animation, from 0 to 1.
  virtual void SetProgress(float progress) = 0;

 private:
  void OnDisabled() override;

  float duration_ = 0.5f;
  float swapTime_ = 0.5f;
  bool isHalfDrawn_ = false;
};

class AnimatedScaleUpdater final : public BaseAnimatedUpdater {
 public:
  void Describe(Fields& fields) override;

 private:
  void SetProgress(float progress) override;

  Curve animationCurve_{{{0, 1}, {0.5f, 0}, {1, 1}}};
};

}  // namespace game
