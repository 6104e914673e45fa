//     DebugLogFilterControl: {inputField: Search}      # toggles call SetInfo, SetWarning and SetError
#pragma once

#include "base/log.h"
#include "engine/core/signal.h"
#include "engine/scene/scene_component.h"

namespace game {

class InputField;

/// Chooses what the log shows.
class DebugLogFilterControl final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  Signal<LogType, bool> LogTypeToggle;
  Signal<const std::string&> LogStringFilterChange;

 private:
  void OnCreated() override;
  void SetInfo(bool isOn) { LogTypeToggle.Raise(LogType::Log, isOn); }
  void SetWarning(bool isOn) { LogTypeToggle.Raise(LogType::Warning, isOn); }
  void SetError(bool isOn);

  Ref<InputField> inputField_;
};

}  // namespace game
