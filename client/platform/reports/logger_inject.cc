#include "client/platform/reports/logger_inject.h"

#include <filesystem>
#include <system_error>

#include "client/platform/current_device.h"

namespace game {

void LoggerInject::OnEnabled() {
  std::error_code ignored;
  if (!std::filesystem::exists(CurrentDevice().Folders().Persistent / "show_logs", ignored)) {
    App::Current().SetPrintsLog(false);
  }
}

}  // namespace game
