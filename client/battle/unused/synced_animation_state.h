#pragma once

#include "engine/animation/animator.h"
#include "engine/animation/animator_controller.h"

namespace game {

/// Starts a state at the point that the game's clock is at, the first time that it is entered. So all animators with
/// that state move in step.
///
///     Waving: {clip: wave.yaml, behaviours: [SyncedAnimationState]}
class SyncedAnimationState final : public AnimatorStateBehaviour {
 public:
  void OnStateEnter(Animator& animator, size_t layer) override;

 private:
  bool inSync_ = false;
};

}  // namespace game
