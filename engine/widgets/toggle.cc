/*
 * Clicks, submits and a change of group all end in SetOn, which settles the value with the group,
 * shows it on the mark and then raises the event. A toggle that joins an enabled group where
 * another one is on goes off the same way. After an animation only the mark is refreshed here,
 * with no event.
 */
#include "engine/widgets/toggle.h"

#include "engine/assets/codecs.h"

namespace game {

void Toggle::Describe(Fields& fields) {
  Selectable::Describe(fields);
  fields.Add("isOn", isOn_);
  fields.Add("mark", mark_);
  fields.Add("group", group_);
  fields.Add("onValueChanged", ValueChanged);
  fields.Add("SetOn", &Toggle::SetOn);
}

void Toggle::OnFieldsAnimated() {
  Selectable::OnFieldsAnimated();
  ShowValue();
}

void Toggle::OnCreated() {
  JoinGroup();
  ShowValue();
}

void Toggle::SetOn(bool isOn) {
  // Before it is created, it isn't in its group yet.
  if (group_) group_->Add(this);
  const bool hasGroup = group_ && group_->IsEnabled();
  const Toggle* other = hasGroup ? group_->FindToggleThatIsOn(this) : nullptr;
  if (isOn == isOn_ && !(isOn && other)) return;

  // If A alone is on and its group forbids switching off, A.SetOn(false) leaves it on. If B is
  // chosen, B's isOn_ is set before A is told to go off, so A finds B and may.
  const bool mustStayOn = hasGroup && !other && !group_->AllowsSwitchOff();
  isOn_ = isOn || mustStayOn;
  const bool newValue = isOn_;
  if (isOn && other) group_->SwitchOffOthers(*this);
  ShowValue();
  // If a handler has switched it meanwhile, the newer value has been raised already.
  if (IsAlive() && isOn_ == newValue) ValueChanged.Raise(isOn_);
}

void Toggle::SetGroup(ToggleGroup* group) {
  if (group_) group_->Remove(this);
  group_ = group;
  JoinGroup();
}

void Toggle::JoinGroup() {
  if (!group_) return;
  group_->Add(this);
  if (group_->IsEnabled() && group_->FindToggleThatIsOn(this)) SetOn(false);
}

void Toggle::ShowValue() {
  if (mark_) mark_->SetActive(isOn_);
}

void Toggle::OnPointerClick(PointerEventData& event) {
  if (Accepts(event)) SetOn(!isOn_);
}

void Toggle::OnSubmit(BaseEventData&) {
  if (IsUsable()) SetOn(!isOn_);
}

}  // namespace game
