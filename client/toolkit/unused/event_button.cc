/*
 * Extends a button so that setting its usability also raises one of two events, and optionally
 * does so once at the start.
 */
#include "client/toolkit/unused/event_button.h"

#include "engine/assets/codecs.h"

namespace game {

void EventButton::Describe(Fields& fields) {
  Button::Describe(fields);
  fields.Add("sendInitialState", sendInitialState_);
  fields.Add("interactableOnEvent", InteractableOnEvent);
  fields.Add("interactableOffEvent", InteractableOffEvent);
  fields.Add("SendEvent", &EventButton::SendEvent);
}

void EventButton::SetInteractable(bool isInteractable) {
  Button::SetInteractable(isInteractable);
  // Comes after the base call because `SendEvent` picks the event from the button's current state.
  // It is raised even if the state didn't change.
  SendEvent();
}

void EventButton::OnStart() {
  if (sendInitialState_) SendEvent();
}

}  // namespace game
