//     AttributionInitialization: {}     # the boot sequence calls RegisterInstall after the login
#pragma once

#include <optional>
#include <string>

#include "engine/app/services.h"
#include "engine/core/relay.h"
#include "engine/scene/scene_component.h"

namespace game {

class EngineCallbackService;
class LeagueService;
class PlayerDataService;
struct StoreProduct;

/// Tells the install attribution and the social network about purchases and milestones: time played, campaigns
/// unlocked and arenas reached. Each milestone is reported once on a device.
class AttributionService final : public Object, public IInitializationService, public IDisposable {
 public:
  AttributionService(EngineCallbackService& engineCallbacks, LeagueService& leagues, PlayerDataService& playerData);

  bool IsInitialized() const override { return true; }
  void Dispose() override { StopCountingPlayTime(); }

  /// False on a staging server. The attribution then hears nothing.
  static bool EnableLogging();
  /// Registers the application with the attribution. The developer key is a secret that a release packages as the file
  /// "attribution.key". Without that file nothing is registered.
  static void RegisterApplication(const std::string& appId);

  /// Brings up the social network, and tells it what it has missed.
  void Init();
  void SetUserId(const std::string& id);
  void Purchase(const StoreProduct& product);
  /// For the social network, now or once it is up, and for the crash reporter.
  void LogEvent(const std::string& eventName);

 private:
  void ActivateApp();
  void TrackMilestone(const std::string& name);

  /// In seconds, over all runs.
  double PlayTime() const;
  void StopCountingPlayTime();
  void OnApplicationPause(bool isPaused);
  Routine WatchPlayTime();
  void OnCampaignProgressChanged(int highestUnlocked);
  void OnCurrentArenaChanged(int arenaId);

  std::optional<double> playingSince_;  // in real time; none in the background
  Relay<bool> socialInitialized_;
};

class AttributionInitialization final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  void RegisterInstall();
};

}  // namespace game
