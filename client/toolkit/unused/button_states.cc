/*
 * Switches the button beside an animator off or on when a state is entered, so the animator's
 * object must carry a `Button`.
 */
#include "client/toolkit/unused/button_states.h"

#include "engine/animation/animator.h"
#include "engine/widgets/button.h"

namespace game {

void ButtonLockedState::OnStateEnter(Animator& animator, size_t) {
  animator.GetComponent<Button>()->SetInteractable(false);
}

void ButtonUnlockState::OnStateEnter(Animator& animator, size_t) {
  animator.GetComponent<Button>()->SetInteractable(true);
}

}  // namespace game
