#pragma once

#include "engine/animation/animator_controller.h"

namespace game {

/// For the `behaviours` of an animator's state: entering it makes the button on the animator's object unusable.
class ButtonLockedState final : public AnimatorStateBehaviour {
 public:
  void OnStateEnter(Animator& animator, size_t layer) override;
};

/// The opposite of `ButtonLockedState`.
class ButtonUnlockState final : public AnimatorStateBehaviour {
 public:
  void OnStateEnter(Animator& animator, size_t layer) override;
};

}  // namespace game
