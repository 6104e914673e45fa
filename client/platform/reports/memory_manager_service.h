#pragma once

#include <deque>
#include <string>

#include "engine/app/services.h"

namespace game {

class EngineCallbackService;

/// Stores the system's warnings about low memory, and deletes them when the run ends in order. So if it finds some at
/// its start, the last run was most likely killed for lack of memory, and it tells the crash reporter.
class MemoryManagerService final : public Object, public IInitializationService, public IDisposable {
 public:
  explicit MemoryManagerService(EngineCallbackService& engineCallbacks);

  bool IsInitialized() const override { return true; }
  void Dispose() override { DeleteRecords(); }

  /// Reports what is stored.
  static void SendMemoryReport();
  /// Stores the warning with the latest lines of the log, and unloads the assets that nothing uses.
  void LowMemoryWarningReceived();

 private:
  static void DeleteRecords();

  std::deque<std::string> memoryWarnings_;
};

}  // namespace game
