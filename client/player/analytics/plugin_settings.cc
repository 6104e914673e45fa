#include "client/player/analytics/plugin_settings.h"

#include <algorithm>
#include <exception>

#include "client/content/resource_manager_service.h"
#include "client/platform/current_device.h"
#include "client/platform/links/app_config.h"
#include "client/player/analytics/attribution_service.h"

namespace game {
namespace {

/// Keeps the changed asset from being unloaded, which would undo the change.
struct OverriddenAppConfig {
  Ref<AppConfig> Config;
};

void OverrideAppConfig(const PluginSettingsContainer& settings) {
  const Ref<AppConfig> config = ResourceManagerService::LoadEditorAssetConfiguration<AppConfig>();
  if (!config) return;
  config->IOSAppId = settings.AppleID;
  config->AndroidBundleIdentifier = settings.BundleID;
  App::Current().Global<OverriddenAppConfig>().Config = config;
}

void OnPluginSettingsLoaded(const Ref<Asset>& asset) {
  const Ref<PluginSettingsOverride> settings = asset.As<PluginSettingsOverride>();
  settings ? settings->Initialize()
           : Log::Error("[PluginSettingsOverrideInitializer] Cannot load settings EditorAsset");
}

}  // namespace

void PluginSettingsContainer::Describe(Fields& fields) {
  fields.Add("name", Name);
  fields.Add("AndroidBase64Key", AndroidBase64Key);
  fields.Add("AppleID", AppleID);
  fields.Add("AndroidFCMKey", AndroidFCMKey);
  fields.Add("SupportApiKey", SupportApiKey);
  fields.Add("SupportDomain", SupportDomain);
  fields.Add("SupportAppIdiOS", SupportAppIdiOS);
  fields.Add("SupportAppIdAndroid", SupportAppIdAndroid);
  fields.Add("GooglePlayServerClientId", GooglePlayServerClientId);
  fields.Add("BundleID", BundleID);
}

void PluginSettingsOverride::Describe(Fields& fields) { fields.Add("Settings", settings_); }

const PluginSettingsContainer* PluginSettingsOverride::TryGetSettings(std::string_view bundleId) const {
  const auto found = std::ranges::find(settings_, bundleId, &PluginSettingsContainer::BundleID);
  return found == settings_.end() ? nullptr : &*found;
}

void PluginSettingsOverride::Initialize() const {
  Log::Info("[PluginSettingsOverride] Initialize");
  const std::string& bundleId = CurrentDevice().Application().BundleId;
  const PluginSettingsContainer* settings = TryGetSettings(bundleId);
  if (!settings) return Log::Error("[PluginSettingsOverride] Cannot find config for BundleID {}", bundleId);

  AttributionService::RegisterApplication(bundleId);
  CurrentDevice().Social().SelectApp(bundleId.substr(bundleId.rfind('.') + 1));
  OverrideAppConfig(*settings);
}

void PluginSettingsOverrideInitializer::Describe(Fields& fields) {
  fields.Add("settingsObject", settingsObject_);
  fields.Add("Initialize", &PluginSettingsOverrideInitializer::Initialize);
}

void PluginSettingsOverrideInitializer::Initialize() {
  ResourceManagerService& resources = Services::Get<ResourceManagerService>();
  try {
    // The resource manager owns the callback, because the boot scene may be gone when the asset arrives.
    resources.LoadAsset<Asset>(settingsObject_)->Finished(&resources, OnPluginSettingsLoaded);
  } catch (const std::exception& error) {
    Log::Warning("[PluginSettingsOverrideInitializer] {}", error.what());
    OnPluginSettingsLoaded(nullptr);
  }
}

}  // namespace game
