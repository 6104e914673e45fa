#include "client/toolkit/unused/toggle_state_events.h"

#include "engine/assets/codecs.h"
#include "engine/widgets/toggle.h"

namespace game {

void ToggleStateEvents::Describe(Fields& fields) {
  fields.Add("sendInitialState", sendInitialState_);
  fields.Add("alwaysInvoke", alwaysInvoke_);
  fields.Add("turnedOn", TurnedOn);
  fields.Add("turnedOff", TurnedOff);
  fields.Add("SetState", &ToggleStateEvents::SetState);
}

void ToggleStateEvents::SetState(bool isOn) {
  wasOn_ = isOn;  // first, because a handler may switch the toggle back
  (isOn ? TurnedOn : TurnedOff).Raise();
}

void ToggleStateEvents::OnCreated() {
  const Ref<Toggle> toggle = GetComponent<Toggle>();
  wasOn_ = toggle->IsOn();
  toggle->ValueChanged.Subscribe<&ToggleStateEvents::OnValueChanged>(this);
  if (sendInitialState_) SetState(wasOn_);
}

void ToggleStateEvents::OnValueChanged(bool isOn) {
  if (alwaysInvoke_ || isOn != wasOn_) SetState(isOn);
}

}  // namespace game
