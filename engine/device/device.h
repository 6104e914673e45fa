#pragma once

#include <memory>
#include <string>

#include "engine/device/device_options.h"
#include "engine/device/device_stand_ins.h"
#include "engine/device/network_http_client.h"
#include "engine/device/protected_storage.h"
#include "engine/device/settings_store.h"

namespace game {

/// What one client gets from the machine it runs on: storage, HTTP and the platform's services. Devices share nothing,
/// so several can live in one process. For the main thread only.
class Device {
 public:
  explicit Device(DeviceOptions options);
  Device(const Device&) = delete;
  Device& operator=(const Device&) = delete;
  /// Saves.
  ~Device();

  /// To be called once in a frame. Drives HTTP, delivers the stand-ins' answers and writes changed settings. Exceptions
  /// of handlers and sinks are logged. They must not destroy the device or update it.
  void Update();
  /// Writes all that is unsaved. Failures are logged.
  void Save();

  const DeviceFolders& Folders() const { return options_.Folders; }
  const DeviceFacts& Facts() const { return options_.Facts; }
  const ApplicationInfo& Application() const { return options_.Application; }
  /// A random text that is made at the first call and kept in the settings.
  std::string Id();

  SettingsStore& Settings() { return settings_; }
  ProtectedStorage& Credentials() { return credentials_; }

  IHttpClient& Http() { return Choose(options_.Replacements.Http, http_); }
  ISystem& System() { return Choose(options_.Replacements.System, standIns_.System); }
  IHaptics& Haptics() { return Choose(options_.Replacements.Haptics, standIns_.Haptics); }
  INotifications& Notifications() { return Choose(options_.Replacements.Notifications, standIns_.Notifications); }
  IPurchases& Purchases() { return Choose(options_.Replacements.Purchases, standIns_.Purchases); }
  IGameServices& GameServices() { return Choose(options_.Replacements.GameServices, standIns_.GameServices); }
  ICrashReporter& CrashReporter() { return Choose(options_.Replacements.CrashReporter, standIns_.CrashReporter); }
  IAttribution& Attribution() { return Choose(options_.Replacements.Attribution, standIns_.Attribution); }
  ISocial& Social() { return Choose(options_.Replacements.Social, standIns_.Social); }
  ISupport& Support() { return Choose(options_.Replacements.Support, standIns_.Support); }

  DeviceStandIns& StandIns() { return standIns_; }

 private:
  template <class Interface, class Default>
  static Interface& Choose(const std::shared_ptr<Interface>& replacement, Default& fallback) {
    return replacement ? *replacement : fallback;
  }

  DeviceOptions options_;
  SettingsStore settings_;
  ProtectedStorage credentials_;
  DeviceStandIns standIns_;
  NetworkHttpClient http_;
};

}  // namespace game
