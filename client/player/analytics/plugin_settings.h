// The settings of the outside services, for each build of the application. They hold keys, so a release adds this
// asset, and it is never committed.
//
//     PluginSettingsOverride:
//       Settings:
//       - {name: Store, BundleID: org.example.siege, AppleID: "123"}
//
// The release also adds what applies it to scenes/boot.yaml, and calls it in that scene's `contentLoaded`:
//
//     /Plugins: {PluginSettingsOverrideInitializer: {settingsObject: plugins.yaml}}
//     contentLoaded: [Plugins.Initialize, Settings.Initialize, Mixer.Initialize]
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/asset.h"
#include "engine/scene/scene_component.h"

namespace game {

struct PluginSettingsContainer {
  void Describe(Fields& fields);

  std::string Name;
  std::string AndroidBase64Key;
  std::string AppleID;
  std::string AndroidFCMKey;
  std::string SupportApiKey;
  std::string SupportDomain;
  std::string SupportAppIdiOS;
  std::string SupportAppIdAndroid;
  std::string GooglePlayServerClientId;  // the login needs it earlier, and takes that of `AppConfig`
  std::string BundleID;
};

class PluginSettingsOverride final : public Asset {
 public:
  void Describe(Fields& fields) override;

  /// Hands the running application's record to the attribution, the social network and `AppConfig`.
  void Initialize() const;
  /// The first record with that bundle id, or null.
  const PluginSettingsContainer* TryGetSettings(std::string_view bundleId) const;

 private:
  std::vector<PluginSettingsContainer> settings_;
};

/// Loads the asset with that UID, and applies it.
class PluginSettingsOverrideInitializer final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  void Initialize();

 private:
  std::string settingsObject_;
};

}  // namespace game
