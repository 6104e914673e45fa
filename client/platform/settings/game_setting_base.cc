#include "client/platform/settings/game_setting_base.h"

#include <algorithm>

#include "client/platform/current_device.h"

namespace game {

int GameSettingBase::CurrentStep() const { return ReadStep(typeName_, DefaultSetting()); }

void GameSettingBase::SetCurrentStep(int step) {
  if (step == DefaultSetting()) {
    DeviceSettings().Delete(typeName_);
  } else {
    DeviceSettings().SetInt(typeName_, step);
  }
  OnStepChosen();
}

int GameSettingBase::DefaultSetting() const { return ReadStep(DefaultKey(), MaximumSteps()); }

void GameSettingBase::SetDefaultSetting(int step) { DeviceSettings().SetInt(DefaultKey(), step); }

bool GameSettingBase::UseDefaultSetting() const { return !DeviceSettings().Has(typeName_); }

void GameSettingBase::SetUseDefaultSetting(bool usesDefault) {
  if (!usesDefault) return;
  DeviceSettings().Delete(typeName_);
  OnStepChosen();
}

int GameSettingBase::ReadStep(const std::string& key, int fallback) const {
  return std::clamp(DeviceSettings().GetInt(key, fallback), 0, MaximumSteps());
}

}  // namespace game
