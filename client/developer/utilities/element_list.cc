#include "client/developer/utilities/element_list.h"

#include "client/developer/log/debug_screen_utils_log.h"
#include "client/developer/menu/debug_button.h"
#include "client/developer/menu/debug_element_list.h"
#include "client/developer/readouts/debug_overlay.h"
#include "client/developer/utilities/account_elements.h"
#include "client/developer/utilities/utility_switches.h"
#include "client/platform/analytics.h"
#include "client/platform/close_engine_service.h"
#include "client/platform/current_device.h"
#include "client/platform/reports/memory_manager_service.h"
#include "client/player/store/iap_service.h"

namespace game {

void AddUtilities(DebugElementList& elements) {
  elements.Add<DebugScreenIAPTester>("DebugScreenIAPTester");
  elements.Add<DebugScreenPrintServerName>("DebugScreenPrintServerName");
  elements.Add<DebugScreenResetUser>("DebugScreenResetUser");
  elements.Add<DebugScreenUtilOpenUrl>("DebugScreenUtilOpenUrl");
  elements.Add<DebugScreenUtilsAudio>("DebugScreenUtilsAudio");
  elements.Add<DebugScreenUtilsBypassMaintenance>("DebugScreenUtilsBypassMaintenance");
  elements.Add<DebugScreenUtilsDestroyObject>("DebugScreenUtilsDestroyObject");
  elements.Add<DebugScreenUtilsDeviceInfo>("DebugScreenUtilsDeviceInfo");
  elements.Add<DebugScreenUtilsDisablePlatformLimitations>("DebugScreenUtilsDisablePlatformLimitations");
  elements.Add<DebugScreenUtilsFonts>("DebugScreenUtilsFonts");
  elements.Add<DebugScreenUtilsFpsTarget>("DebugScreenUtilsFpsTarget");
  elements.Add<DebugScreenUtilsHideUI>("DebugScreenUtilsHideUI");
  elements.Add<DebugScreenUtilsLanguage>("DebugScreenUtilsLanguage");
  elements.Add<DebugScreenUtilsLog>("DebugScreenUtilsLog");
  elements.Add<DebugOverlay>("DebugScreenUtilsStatsOverlay", "Stats Overlay ", "menus/testers/readouts/stats.yaml");

  const auto addButton = [&](const char* className, const char* name, std::function<void()> action) {
    elements.Add<DebugButton>(className, name, 0, std::move(action));
  };
  addButton("DebugScreenUtilsCloseEngine", "Close Engine", [] { Services::Get<CloseEngineService>().CloseEngine(); });
  addButton("DebugScreenUtilsCrashMemoryTest", "Test OOM Crash Reporting", [] {
    Analytics::Log("[DebugScreenCrashTest] Debug Test OOM Crash Log");
    MemoryManagerService::SendMemoryReport();
  });
  addButton("DebugScreenUtilsCrashTest", "Test Crash Reporting", [] {
    Analytics::Log("[DebugScreenCrashTest] Debug Test Crash Log");
    CurrentDevice().CrashReporter().Crash();
  });
  addButton("DebugScreenUtilsForceCompletePurchases", "Complete Pending Purchases",
            [] { Services::Get<IAPService>().DebugCompleteAllPendingPurchases(); });
  addButton("DebugScreenUtilsUnloadAssets", "Unload unused assets", [] { App::Current().GetAssets().UnloadUnused(); });
}

}  // namespace game
