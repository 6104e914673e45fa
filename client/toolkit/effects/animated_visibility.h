#pragma once

#include <functional>

#include "engine/scene/scene_component.h"

//     CanvasGroup: {}
//     Animator: {controller: kit/transitions/fade.yaml}
//     AnimatedVisibility: {}
//
// The controller needs the parameter "Show", and takes one second to show or hide.

namespace game {

/// Shows or hides its object through the animator beside it, in a chosen time.
class AnimatedVisibility final : public SceneComponent {
 public:
  using Callback = std::function<void(bool isVisible)>;

  /// Does nothing on an inactive object. If another change starts before this one ends, the callback isn't called.
  /// A delayed change replaces an earlier one that is still waiting.
  void Show(bool show, float duration, float delay = 0, Callback onShowDone = {});

  /// Changes when an animation ends.
  bool IsVisible() const { return isVisible_; }
  /// Only stores the flag.
  void SetVisible(bool isVisible) { isVisible_ = isVisible; }
  bool IsChanging() const { return waitRoutine_.IsRunning(); }

 private:
  void StartChange(bool show, float duration, const Callback& onShowDone);

  RoutineHandle delayRoutine_;
  RoutineHandle waitRoutine_;
  bool isVisible_ = false;
};

}  // namespace game
