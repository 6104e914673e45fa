#include "client/platform/settings/battery_saving_setting.h"

#include "client/platform/current_device.h"
#include "client/platform/settings/quality_settings_service.h"

namespace game {

void BatterySavingSetting::ApplySetting(int step) {
  if (auto* service = GetServiceUnlessClosing<QualitySettingsService>()) service->SetBatterySavingMode(step == 0);
}

}  // namespace game
