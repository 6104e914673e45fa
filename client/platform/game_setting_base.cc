#include "client/platform/game_setting_base.h"

#include <algorithm>

#include "engine/app/app.h"

namespace game {
namespace {

SettingsStore& StoredSteps() { return App::Current().GetDevice().Settings(); }

}  // namespace

int GameSettingBase::CurrentStep() const { return ReadStep(typeName_, DefaultSetting()); }

void GameSettingBase::SetCurrentStep(int step) {
  if (step == DefaultSetting()) {
    StoredSteps().Delete(typeName_);
  } else {
    StoredSteps().SetInt(typeName_, step);
  }
}

int GameSettingBase::DefaultSetting() const { return ReadStep(DefaultKey(), MaximumSteps()); }

void GameSettingBase::SetDefaultSetting(int step) { StoredSteps().SetInt(DefaultKey(), step); }

bool GameSettingBase::UseDefaultSetting() const { return !StoredSteps().Has(typeName_); }

void GameSettingBase::SetUseDefaultSetting(bool usesDefault) {
  if (usesDefault) StoredSteps().Delete(typeName_);
}

int GameSettingBase::ReadStep(const std::string& key, int fallback) const {
  return std::clamp(StoredSteps().GetInt(key, fallback), 0, MaximumSteps());
}

}  // namespace game
