// The data asset Configuration/AppConfig.yaml, which `ResourceManagerService::LoadEditorAssetConfiguration` loads:
//
//     AppConfig: {IOSAppId: "123", AndroidBundleIdentifier: org.example.game, GooglePlayServerClientId: abc}
#pragma once

#include <string>

#include "engine/assets/asset.h"
#include "engine/assets/codecs.h"

namespace game {

/// The names of the application in the platforms' stores.
class AppConfig final : public Asset {
 public:
  void Describe(Fields& fields) override {
    fields.Add("IOSAppId", IOSAppId);
    fields.Add("AndroidBundleIdentifier", AndroidBundleIdentifier);
    fields.Add("GooglePlayServerClientId", GooglePlayServerClientId);
  }

  std::string GetAppStoreUrl() const { return "market://details?id=" + AndroidBundleIdentifier; }

  std::string IOSAppId;
  std::string AndroidBundleIdentifier;
  std::string GooglePlayServerClientId;  // of the game server, in Google's game services
};

}  // namespace game
