#include "client/toolkit/buttons/animated_button.h"

#include "engine/animation/animator.h"
#include "engine/assets/codecs.h"

namespace game {

void AnimatedButton::Describe(Fields& fields) {
  Button::Describe(fields);
  fields.Add("highlighted", highlighted_);
}

void AnimatedButton::OnEnabled() {
  Button::OnEnabled();
  SetReady(true);
  SetDisabled(!IsInteractableSelf());
  SetHighlighted(highlighted_);
  SetPressed(false);  // it may have been hidden under a finger
}

void AnimatedButton::SetDisabled(bool isDisabled) {
  SetInteractable(!isDisabled);
  SetAnimatorBool(ANIM_DISABLED_KEY, isDisabled);
}

void AnimatedButton::SetHighlighted(bool isHighlighted) {
  highlighted_ = isHighlighted;
  SetAnimatorBool(ANIM_HIGHLIGHTED_KEY, isHighlighted);
}

void AnimatedButton::OnPointerDown(PointerEventData& event) {
  Button::OnPointerDown(event);
  SetPressed(GetState() == State::Pressed);
}

void AnimatedButton::OnPointerUp(PointerEventData& event) {
  Button::OnPointerUp(event);
  SetPressed(GetState() == State::Pressed);
}

void AnimatedButton::OnPointerEnter(PointerEventData& event) {
  Button::OnPointerEnter(event);
  SetPressed(GetState() == State::Pressed);
}

void AnimatedButton::OnPointerExit(PointerEventData& event) {
  Button::OnPointerExit(event);
  SetPressed(GetState() == State::Pressed);
}

void AnimatedButton::SetAnimatorBool(const char* name, bool value) {
  if (const Ref<Animator> animator = GetComponent<Animator>()) animator->SetBool(name, value);
}

void LockableButton::SetLocked(bool isLocked) {
  SetDisabled(isLocked);
  SetAnimatorBool(ANIM_LOCKED_KEY, isLocked);
  locked_ = isLocked;
}

}  // namespace game
