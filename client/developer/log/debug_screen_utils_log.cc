#include "client/developer/log/debug_screen_utils_log.h"

#include <utility>

#include "engine/app/app.h"
#include "engine/scene/instantiate.h"

namespace game {

DebugScreenUtilsLog::DebugScreenUtilsLog() {
  App::Current().LogReceived.Subscribe<&DebugScreenUtilsLog::HandleLog>(this);
}

void DebugScreenUtilsLog::HandleLog(LogType type, const std::string& message) {
  logMessages_.push_back({message, StackTrace::OfCaller(), type, Time().UtcNow()});
  if (logList_) logList_->LogListUpdated();
}

void DebugScreenUtilsLog::Activate(SceneObject& parent) {
  const auto screen = App::Current().GetAssets().Load<SceneObject>("menus/testers/log.yaml");
  logList_ = Instantiate(*screen, &parent)->GetComponent<DebugLogList>();
  logList_->SetLogList(logMessages_);
}

void DebugScreenUtilsLog::DeActivate() {
  if (const Ref<DebugLogList> open = std::exchange(logList_, nullptr)) open->Owner().Destroy();
}

}  // namespace game
