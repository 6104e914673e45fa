/*
 * Turns a request to show or hide into an animator flag and a timer of the same length. Show may
 * first wait in delayRoutine_; StartChange then drives the animator, and waitRoutine_ marks the
 * change as running until it updates isVisible_ and calls back.
 */
#include "client/toolkit/effects/animated_visibility.h"

#include "base/log.h"
#include "engine/animation/animator.h"
#include "engine/scene/scene_object.h"

namespace game {

void AnimatedVisibility::Show(bool show, float duration, float delay, Callback onShowDone) {
  if (!Owner().IsActive()) return;
  if (delay <= 0) return StartChange(show, duration, onShowDone);
  delayRoutine_.Stop();
  delayRoutine_ = CallLater(delay, [=, this] { StartChange(show, duration, onShowDone); });
}

void AnimatedVisibility::StartChange(bool show, float duration, const Callback& onShowDone) {
  if (duration <= 0) {
    Log::Warning("[AnimatedVisibility] invalid animation duration {0} given so using default of 1.0s", duration);
    duration = 1;
  }
  if (IsChanging()) {
    waitRoutine_.Stop();
    Log::Warning(
        "[AnimatedVisibility] was still changing when new command was given which may not be desired behaviour..");
  }
  waitRoutine_ = CallLater(duration, [=, this] {
    // Cleared before the callback, so that this can start another change without the warning.
    waitRoutine_ = {};
    isVisible_ = show;
    if (onShowDone) onShowDone(show);
  });
  const Ref<Animator> animator = GetComponent<Animator>();
  // The controller's animation takes one second, so a duration of 0.5 needs speed 2.
  animator->SetSpeed(1 / duration);
  animator->SetBool("Show", show);
}

}  // namespace game
