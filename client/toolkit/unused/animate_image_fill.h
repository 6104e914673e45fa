// Animates the fill amount of the `Image` on its object, when code asks for it.
//
//     AnimateImageFill: {}
#pragma once

#include "engine/scene/scene_component.h"

namespace game {

class Image;

class AnimateImageFill final : public SceneComponent {
 public:
  /// Replaces a running animation. The fill starts to move in the next frame.
  void StartAnimation(float startAmount, float targetAmount, float duration);
  /// Puts the fill back to the start amount.
  void CancelAnimation();

  /// Set when an animation runs to its end. Only its reader clears it.
  bool IsFinished = false;

 private:
  void OnDisabled() override { StopAllRoutines(); }

  float startFillAmount_ = 0;
  Ref<Image> imageComponent_;
};

}  // namespace game
