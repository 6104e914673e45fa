#include "client/platform/settings/quality_settings_service.h"

#include <fmt/format.h>

#include <string>
#include <utility>
#include <vector>

#include "base/text.h"
#include "client/platform/current_device.h"
#include "client/platform/settings/game_settings.h"
#include "client/platform/settings/quality_settings.h"
#include "engine/app/engine_callback_service.h"

namespace game {
namespace {

constexpr std::string_view BATTERY_SAVING_MODE_KEY = "BatterySavingMode";
/// Holds the player's steps only while they are replaced, as "DpiSetting,3,FrameRateSetting,2".
constexpr std::string_view QUALITY_SAVE_KEY = "QualitySettingsSave";

}  // namespace

QualitySettingsService::QualitySettingsService(EngineCallbackService& engineCallbacks)
    : wasInLowPowerMode_(WantsToSave()) {
  engineCallbacks.ApplicationPauseEvent.Subscribe(this, [this](bool isPaused) {
    if (!isPaused) ApplyQualitySettings();
  });
}

bool QualitySettingsService::BatterySavingMode() const { return DeviceSettings().GetInt(BATTERY_SAVING_MODE_KEY) == 1; }

void QualitySettingsService::SetBatterySavingMode(bool isOn) {
  // If the system has been saving since before the start, the player's steps are still in use.
  if (isOn && !BatterySavingMode()) wasInLowPowerMode_ = DeviceSettings().Has(QUALITY_SAVE_KEY);
  DeviceSettings().SetInt(BATTERY_SAVING_MODE_KEY, isOn);
  ApplyQualitySettings();
}

void QualitySettingsService::SetBatterySavingProfile(core::QualityProfile profile) {
  batterySavingProfile_ = std::move(profile);
  // Saving may have ended while the application wasn't running.
  if (!WantsToSave()) RestorePlayersSteps();
}

bool QualitySettingsService::WantsToSave() const {
  return BatterySavingMode() || CurrentDevice().System().IsPowerSaving();
}

void QualitySettingsService::ApplyQualitySettings() {
  if (!batterySavingProfile_ || WantsToSave() == wasInLowPowerMode_) return;
  wasInLowPowerMode_ = !wasInLowPowerMode_;
  wasInLowPowerMode_ ? StartSaving() : RestorePlayersSteps();
}

void QualitySettingsService::StartSaving() {
  std::vector<std::string> steps;
  for (IQualitySetting* setting : GameSettings::GetAll<IQualitySetting>()) {
    steps.push_back(fmt::format("{},{}", setting->TypeName(), setting->CurrentStep()));
    setting->ApplyProfile(*batterySavingProfile_, false);
  }
  DeviceSettings().SetString(QUALITY_SAVE_KEY, fmt::format("{}", fmt::join(steps, ",")));
}

void QualitySettingsService::RestorePlayersSteps() {
  const std::string saved = DeviceSettings().GetString(QUALITY_SAVE_KEY);
  DeviceSettings().Delete(QUALITY_SAVE_KEY);
  const std::vector<std::string_view> parts = Split(saved, ',');
  for (size_t i = 0; i + 1 < parts.size(); i += 2) {
    auto* setting = dynamic_cast<IQualitySetting*>(GameSettings::Find(parts[i]));
    const std::optional<int> step = ParseNumber<int>(parts[i + 1]);
    if (!setting || !step) continue;
    setting->SetCurrentStep(*step);
    setting->Apply();
  }
}

}  // namespace game
