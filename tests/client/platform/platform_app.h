#pragma once

#include <string>
#include <vector>

#include "client/platform/analytics_service.h"
#include "schemas/protocol/analytics.pb.h"
#include "tests/client/client_app.h"

namespace game {

/// A client whose stand-ins work as on a phone, and which keeps the analytics events that it sends.
class PlatformApp : public ClientApp {
 public:
  explicit PlatformApp(AssetFiles assets = {}, const Setup& setup = {}, Draws draws = Draws::Never)
      : ClientApp(assets, {.Drawing = draws, .Setup = [&](AppOptions& options) {
                             options.Factories.Add<AnalyticsService>([this] { return MakeAnalytics(); });
                             if (setup) setup(options);
                           }}) {
    StandIns().ActAsPhone();
  }
  // Closing may still send events.
  ~PlatformApp() override {
    (*this)->Quit();
    Frames(1);
  }

  DeviceStandIns& StandIns() { return (*this)->GetDevice().StandIns(); }
  SettingsStore& Stored() { return (*this)->GetDevice().Settings(); }
  /// Starts over with new services, and loads the content again.
  void Restart() {
    Services::ResetAll();
    ResourceManagerService& resources = Services::Get<ResourceManagerService>();
    resources.Load(std::string(MemoryContentHost::ROOT).append(MANIFEST_FILE), this, [] {});
    Frames(5);
    EXPECT_TRUE(resources.MasterLoaded());
  }
  void PauseAndResume() {
    (*this)->SetPaused(true);
    (*this)->SetPaused(false);
  }

  struct SentEvent {
    bool operator==(const SentEvent&) const = default;

    std::string Name;
    ReportProperties Properties;
  };
  std::vector<SentEvent> Sent;

 private:
  Owned<AnalyticsService> MakeAnalytics() {
    return MakeOwned<AnalyticsService>([this](const dtos::analytics::Events& batch) {
      for (const auto& event : batch.events()) {
        Sent.push_back({event.name(), {event.eventproperties().begin(), event.eventproperties().end()}});
      }
      return true;
    });
  }
};

inline TestApp::Setup OnPlatform(Platform platform) {
  return [platform](AppOptions& options) { options.Device.Facts.Platform = platform; };
}

}  // namespace game
