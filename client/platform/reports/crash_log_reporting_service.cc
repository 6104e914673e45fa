#include "client/platform/reports/crash_log_reporting_service.h"

#include <fmt/format.h>

#include <string>
#include <string_view>

#include "client/platform/analytics.h"
#include "engine/app/app.h"
#include "engine/app/engine_callback_service.h"

namespace game {
namespace {

void HandleLog(LogType type, const std::string& message) {
  constexpr std::string_view TYPE_NAMES[] = {"Error", "Assert", "Warning", "Log", "Exception"};
  // The number counts the lines of a stack trace. The log has none, which counts as one empty line.
  Analytics::Log(fmt::format("{} - {} STs: 1 ", TYPE_NAMES[static_cast<size_t>(type)], message));
}

}  // namespace

CrashLogReportingService::CrashLogReportingService(EngineCallbackService& engineCallbacks) {
  engineCallbacks.ApplicationPauseEvent.Subscribe(
      this, [](bool isPaused) { Analytics::Log(isPaused ? "OnApplicationPause: True" : "OnApplicationPause: False"); });
  engineCallbacks.ApplicationQuitEvent.Subscribe(this, [] { Analytics::Log("OnApplicationQuit"); });
  App::Current().LogReceived.Subscribe(this, HandleLog);
}

}  // namespace game
