#include "client/platform/settings/game_settings.h"

#include <algorithm>

#include "client/platform/settings/audio_setting.h"
#include "client/platform/settings/battery_saving_setting.h"
#include "client/platform/settings/notification_settings.h"
#include "client/platform/settings/quality_settings.h"
#include "engine/app/app.h"

namespace game {

GameSettings::GameSettings() {
  Add<AudioSetting, BatterySavingSetting, DpiSetting, FrameRateSetting, ModelQualitySetting, NotificationEventsSetting,
      NotificationKeyForgeSetting, NotificationLeagueSetting, PostEffectsSetting, QualitySetting, ShaderQualitySetting,
      ShadowSetting>();
}

GameSettings& GameSettings::Current() { return App::Current().Global<GameSettings>(); }

GameSettingBase* GameSettings::Find(std::string_view typeName) {
  for (const auto& setting : Current().settings_) {
    if (setting->TypeName() == typeName) return setting.get();
  }
  return nullptr;
}

bool GameSettings::Exists(std::string_view typeName) {
  const GameSettings all;
  return std::ranges::count(all.settings_, typeName, &GameSettingBase::TypeName) > 0;
}

void GameSettings::Apply() {
  for (const auto& setting : Current().settings_) setting->Apply();
}

}  // namespace game
