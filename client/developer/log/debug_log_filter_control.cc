#include "client/developer/log/debug_log_filter_control.h"

#include "engine/assets/codecs.h"
#include "engine/widgets/input_field.h"

namespace game {

void DebugLogFilterControl::Describe(Fields& fields) {
  fields.Add("inputField", inputField_);
  fields.Add("SetInfo", &DebugLogFilterControl::SetInfo);
  fields.Add("SetWarning", &DebugLogFilterControl::SetWarning);
  fields.Add("SetError", &DebugLogFilterControl::SetError);
}

void DebugLogFilterControl::OnCreated() {
  inputField_->ValueChanged.Subscribe(this, [this](const std::string& text) { LogStringFilterChange.Raise(text); });
}

void DebugLogFilterControl::SetError(bool isOn) {
  LogTypeToggle.Raise(LogType::Error, isOn);
  LogTypeToggle.Raise(LogType::Exception, isOn);
}

}  // namespace game
