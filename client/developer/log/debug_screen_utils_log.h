#pragma once

#include "client/developer/log/debug_log_list.h"
#include "client/developer/menu/debug_element.h"

namespace game {

/// Keeps all that is logged from the menu's beginning on, and shows it.
class DebugScreenUtilsLog final : public IDebugElement {
 public:
  DebugScreenUtilsLog();

  std::string ElementName() const override { return "Log"; }
  bool HasScreen() const override { return true; }
  void Activate(SceneObject& parent) override;
  void DeActivate() override;

 private:
  void HandleLog(LogType type, const std::string& message);

  DebugLogList::Messages logMessages_;
  Ref<DebugLogList> logList_;
};

}  // namespace game
