#pragma once

#include "engine/app/services.h"

namespace game {

class EngineCallbackService;

/// Feeds every logged line, and the application's pauses and its end, into the crash report's log.
class CrashLogReportingService final : public Object, public IInitializationService {
 public:
  explicit CrashLogReportingService(EngineCallbackService& engineCallbacks);

  bool IsInitialized() const override { return true; }
};

}  // namespace game
