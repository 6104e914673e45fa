/*
 * Shows a value against a maximum through an optional fill and label. Setting a value, at once or
 * in each step of a tween, ends in the virtual UpdateProgress, where the bar and the countdown
 * choose their numbers and hand them to the shared Draw. While a tween runs, animateTo_ holds its
 * target, so that disabling the component can jump there.
 */
#include "client/toolkit/displays/animated_progress.h"

#include <cmath>

#include "client/toolkit/text/number_text.h"
#include "engine/animation/tiny_tween.h"
#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/canvas/image.h"
#include "engine/math/scalars.h"
#include "engine/text/label.h"

namespace game {

void AnimatedProgressBase::Describe(Fields& fields) {
  fields.Add("progressAnimationDuration", progressAnimationDuration_);
  fields.Add("progressText", progressText_);
  fields.Add("progressTextNormalColor", progressTextNormalColor_);
  fields.Add("progressTextMaxColor", progressTextMaxColor_);
  fields.Add("progressFill", progressFill_);
  fields.Add("progressFillNormalColor", progressFillNormalColor_);
  fields.Add("progressFillMaxColor", progressFillMaxColor_);
}

void AnimatedProgressBase::SetProgress(float value, float max) {
  // The old tween must stop first, or its next step would overwrite the new value. The maximum is
  // set before UpdateProgress, which reads it.
  animationRoutine_.Stop();
  animateTo_.reset();
  maxValue_ = max;
  UpdateProgress(value);
}

void AnimatedProgressBase::SetProgressAnimated(float from, float to, float max, float duration) {
  if (duration > 0) progressAnimationDuration_ = duration;
  if (!IsActiveAndEnabled()) return SetProgress(to, max);

  // Also clears animateTo_, so the new target has to be stored after this call.
  SetProgress(from, max);
  animateTo_ = to;
  animationRoutine_ = Start(TinyTween::Tween(
      progressAnimationDuration_, [this, from, to](float t) { UpdateProgress(Lerp(from, to, t)); }, {},
      [this] { animateTo_.reset(); }));
}

void AnimatedProgressBase::Draw(float progress, int number, std::optional<int> total) {
  const bool isFull = IsFull(progress);
  if (progressFill_) {
    progressFill_->SetFillAmount(maxValue_ != 0 ? progress / maxValue_ : 0);
    progressFill_->SetColor(isFull ? progressFillMaxColor_ : progressFillNormalColor_);
  }
  if (!progressText_) return;

  // Set before the early return below, because the colour can change while the numbers stay: with
  // a maximum of 100, both 99.9 and 99.96 read 100, but only the second counts as full.
  progressText_->SetColor(isFull ? progressTextMaxColor_ : progressTextNormalColor_);
  const std::pair numbers(number, total);
  // Stores the new pair and compares the old one, so a tween rewrites the text only when a shown
  // number changes.
  if (std::exchange(shownNumbers_, numbers) == numbers) return;
  if (total) {
    ShowNumbers(*progressText_, "{}/{}", {number, *total});
  } else {
    ShowNumber(*progressText_, number);
  }
}

void AnimatedProgressBase::OnDisabled() {
  // Otherwise it would show a value from halfway when it comes back.
  if (animateTo_) SetProgress(*animateTo_, maxValue_);
}

void AnimatedProgressBar::Describe(Fields& fields) {
  AnimatedProgressBase::Describe(fields);
  fields.Add("maxIndicator", maxIndicator_);
}

void AnimatedProgressBar::UpdateProgress(float progress) {
  Draw(progress, RoundToInt(progress), RoundToInt(std::round(maxValue_)));
  if (maxIndicator_) maxIndicator_->SetActive(IsFull(progress));
}

void AnimatedProgressCountdown::UpdateProgress(float progress) {
  // Rounding the progress down keeps a started unit on display: with a maximum of 10, a progress
  // of 3.7 shows 7, and 0 appears only once the progress reaches 10.
  Draw(progress, RoundToInt(std::round(maxValue_ - std::floor(progress))), std::nullopt);
}

}  // namespace game
