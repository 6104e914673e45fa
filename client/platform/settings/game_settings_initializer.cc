#include "client/platform/settings/game_settings_initializer.h"

#include "client/content/documents.h"
#include "client/platform/current_device.h"
#include "client/platform/settings/game_settings.h"
#include "client/platform/settings/quality_settings.h"
#include "client/platform/settings/quality_settings_service.h"
#include "engine/assets/codecs.h"
#include "engine/graphics/gpu.h"

namespace game {

void GameSettingsInitializer::Describe(Fields& fields) {
  fields.Add("Initialize", &GameSettingsInitializer::Initialize);
}

void GameSettingsInitializer::Initialize() {
  const auto profiles = GetDocument<core::DeviceQualityProfiles>();
  const core::QualityProfile& profile = GetProfile(*profiles, GetModelName());
  for (IQualitySetting* setting : GameSettings::GetAll<IQualitySetting>()) setting->ApplyProfile(profile, true);
  const auto& selectable = profiles->qualitysettings();
  GameSettings::Get<QualitySetting>().SetQualityProfiles({selectable.begin(), selectable.end()}, profile);
  GameSettings::Apply();
  if (profiles->has_batterysavingmode()) {
    Services::Get<QualitySettingsService>().SetBatterySavingProfile(profiles->batterysavingmode());
  }
}

std::string GameSettingsInitializer::GetModelName() {
  const DeviceFacts& facts = CurrentDevice().Facts();
  if (facts.Platform != Platform::Desktop) return facts.Model;
  const Gpu* gpu = CurrentScreen().Processor();
  const std::string renderer = gpu ? gpu->Model() : "";
  for (const char* software : {"llvmpipe", "softpipe", "SwiftShader"}) {
    if (renderer.find(software) != renderer.npos) return "Software renderer";
  }
  return "Desktop";
}

const core::QualityProfile& GameSettingsInitializer::GetProfile(const core::DeviceQualityProfiles& profiles,
                                                                std::string_view modelName) {
  for (const core::QualityProfile& profile : profiles.overrides()) {
    for (const std::string& device : profile.devices()) {
      if (modelName.empty() || device.find(modelName) == device.npos) continue;
      Log::Info("[QualitySettingUtils] Quality profile found for: {}", modelName);
      return profile;
    }
  }
  if (CurrentDevice().Facts().Platform == Platform::Ios && profiles.has_iosdefault()) {
    Log::Info("[QualitySettingUtils] Default iOS Profile");
    return profiles.iosdefault();
  }
  Log::Info("[QualitySettingUtils] Default Android Profile");
  return profiles.androiddefault();
}

}  // namespace game
