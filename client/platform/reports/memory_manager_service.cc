#include "client/platform/reports/memory_manager_service.h"

#include <fmt/format.h>

#include <nlohmann/json.hpp>
#include <string_view>
#include <vector>

#include "client/platform/analytics.h"
#include "client/platform/current_device.h"
#include "client/platform/memory_helper.h"
#include "engine/app/engine_callback_service.h"

namespace game {
namespace {

constexpr std::string_view MEMORY_WARNING_LOG_KEY = "MEMORY_WARNING_LOG";
constexpr std::string_view OOM_ATTACHED_LOGS_KEY = "OOM_ATTACHED_LOGS";
constexpr size_t MAX_MEMORY_WARNING_LOGS = 10;

/// Empty if they are missing or damaged.
std::vector<std::string> ReadAttachedLogs() {
  try {
    return nlohmann::json::parse(DeviceSettings().GetString(OOM_ATTACHED_LOGS_KEY)).at("Logs");
  } catch (const nlohmann::json::exception&) {
    return {};
  }
}

std::string DescribeMemoryWarning() {
  const App& app = App::Current();
  return fmt::format(
      "[MemoryManagerService] Low Memory Warning Received: \n \tTime: {}\n\tNative memory: {}\n\tGC.TotalMemory: {} "
      "\n\tpause: {} \n\tfocus: {} \n",
      static_cast<float>(Time().RealTime()), MemoryHelper::GetMemoryMb(), UsedMemoryBytes(),
      app.IsPaused() ? "True" : "False", app.HasFocus() ? "True" : "False");
}

}  // namespace

MemoryManagerService::MemoryManagerService(EngineCallbackService& engineCallbacks) {
  engineCallbacks.ApplicationQuitEvent.Subscribe(this, DeleteRecords);
  App::Current().LowMemory.Subscribe<&MemoryManagerService::LowMemoryWarningReceived>(this);
  if (!DeviceSettings().Has(MEMORY_WARNING_LOG_KEY)) return;
  SendMemoryReport();
  DeleteRecords();
}

void MemoryManagerService::SendMemoryReport() {
  Log::Info("[MemoryManagerService] SendMemoryReport");
  ICrashReporter& reporter = CurrentDevice().CrashReporter();
  if (const std::vector<std::string> lines = ReadAttachedLogs(); !lines.empty()) {
    reporter.Log("------- Previous session logs start -------");
    for (const std::string& line : lines) reporter.Log(line);
    reporter.Log("------- Previous session logs end -------");
  }
  reporter.RecordException("Memory warnings after OOM", "Memory Warning", "");
  Log::Info("[MemoryManagerService] SendMemoryReport memoryLog: {}",
            DeviceSettings().GetString(MEMORY_WARNING_LOG_KEY));
}

void MemoryManagerService::LowMemoryWarningReceived() {
  memoryWarnings_.push_back(DescribeMemoryWarning());
  Log::Info("[MemoryManagerService] LowMemoryWarningReceived {}", memoryWarnings_.front());
  if (memoryWarnings_.size() == MAX_MEMORY_WARNING_LOGS) memoryWarnings_.pop_front();

  const nlohmann::json logs = {{"Logs", Analytics::GetLogs()}};
  SettingsStore& stored = DeviceSettings();
  stored.SetString(MEMORY_WARNING_LOG_KEY, fmt::format("{}", fmt::join(memoryWarnings_, "")));
  stored.SetString(OOM_ATTACHED_LOGS_KEY, logs.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace));
  stored.Save();  // there may be no next frame
  App::Current().GetAssets().UnloadUnused();
}

void MemoryManagerService::DeleteRecords() {
  DeviceSettings().Delete(MEMORY_WARNING_LOG_KEY);
  DeviceSettings().Delete(OOM_ATTACHED_LOGS_KEY);
}

}  // namespace game
