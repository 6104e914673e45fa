#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <string_view>

#include "engine/device/device_facts.h"
#include "engine/device/http_client.h"
#include "engine/device/phone_services.h"
#include "engine/device/platform_accounts.h"
#include "engine/device/reporting_services.h"

namespace game {

/// Where a device keeps its files. A folder may not exist yet; whoever writes into it creates it.
struct DeviceFolders {
  std::filesystem::path Settings;
  std::filesystem::path Persistent;  // for what must not be lost
  std::filesystem::path Cache;       // for what can be fetched again
  std::filesystem::path Packaged;    // what is shipped with the application; read-only
  /// The files in which Android can ship more content. Empty if there are none.
  std::filesystem::path MainExpansion = {};
  std::filesystem::path PatchExpansion = {};
};

/// What the platform knows about the installed application.
struct ApplicationInfo {
  std::string BundleId;
  std::string Version = "0.0.0";  // of a development build
  int BuildNumber = 0;
};

/// Implementations to use in place of the defaults, which are `NetworkHttpClient` and the stand-ins.
struct DeviceReplacements {
  std::shared_ptr<IHttpClient> Http;
  std::shared_ptr<ISystem> System;
  std::shared_ptr<IHaptics> Haptics;
  std::shared_ptr<INotifications> Notifications;
  std::shared_ptr<IPurchases> Purchases;
  std::shared_ptr<IGameServices> GameServices;
  std::shared_ptr<ICrashReporter> CrashReporter;
  std::shared_ptr<IAttribution> Attribution;
  std::shared_ptr<ISocial> Social;
  std::shared_ptr<ISupport> Support;
};

/// Everything that a `Device` is made from.
struct DeviceOptions {
  /// Folders after the XDG convention, and the facts of this machine. Every device name, the empty one included, has
  /// folders of its own, and so an account of its own. Throws if a home folder is needed and the user has none.
  static DeviceOptions ForDesktop(std::string_view applicationName, std::string_view deviceName,
                                  std::filesystem::path packagedFolder);
  /// All folders below one, and facts that are the same on every machine: for tests and throw-away accounts.
  static DeviceOptions InFolder(const std::filesystem::path& folder, std::filesystem::path packagedFolder);

  DeviceFolders Folders;
  DeviceFacts Facts;
  ApplicationInfo Application;
  DeviceReplacements Replacements;
};

}  // namespace game
