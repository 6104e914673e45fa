/*
 * Runs a tween that moves the image's fill from a start amount to a target, one at a time. The
 * start amount is kept after the end, so cancelling then still resets the fill.
 */
#include "client/toolkit/unused/animate_image_fill.h"

#include "engine/animation/tiny_tween.h"
#include "engine/canvas/image.h"
#include "engine/math/scalars.h"

namespace game {

void AnimateImageFill::StartAnimation(float startAmount, float targetAmount, float duration) {
  // Must come before the new start amount is stored, because a running step reads that member.
  StopAllRoutines();
  startFillAmount_ = startAmount;
  imageComponent_ = GetComponent<Image>();
  const auto step = [this, targetAmount](float t) {
    imageComponent_->SetFillAmount(Lerp(startFillAmount_, targetAmount, t));
  };
  Start(TinyTween::Tween(0, duration, step, {}, [this] { IsFinished = true; }));
}

void AnimateImageFill::CancelAnimation() {
  if (imageComponent_) imageComponent_->SetFillAmount(startFillAmount_);
  StopAllRoutines();
}

}  // namespace game
