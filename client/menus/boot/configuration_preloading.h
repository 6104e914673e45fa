#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "client/connection/network_error.h"
#include "engine/assets/wired_event.h"
#include "engine/scene/scene_component.h"

namespace dtos::listener {
class DisconnectPlayer;
}

namespace game {

class DynamicLocalize;
class ServerErrorDisplay;
struct LoadProgress;

/// Takes the client from the boot scene to the main scene: resets the services, waits for the login, and brings the
/// content up to date. scenes/boot.yaml shows its fields.
class ConfigurationPreloading final : public SceneComponent {
 public:
  static constexpr char LOCALIZATION_FILENAME[] = "localization";

  void Describe(Fields& fields) override;

  /// Shows that it is connecting again. It starts no attempt itself.
  void Reconnect() { ShowOnly(connectingIndicator_); }

 private:
  void OnCreated() override;
  void OnStart() override;
  void ListenToServer();
  void OnDisconnectPlayer(const dtos::listener::DisconnectPlayer& notice);
  void OnLoggedIn();
  Routine AwaitLogin();
  void OnConfigurationVersion(const std::string& version);
  void OnProgress(const LoadProgress& progress);
  Routine Finish();
  /// Reads every document that the game needs, so that all who come later find them in memory. Returns false if one is
  /// missing or damaged.
  bool ReadDocuments();
  void OnContentDamaged();
  /// Whether the disk is full, or something else is wrong with it.
  const Ref<SceneObject>& FindStorageProblem(const LoadProgress& progress) const;
  /// Whether the game server can't be reached, and the download has stopped as well.
  bool IsOffline(const LoadProgress& progress);
  void OnNetworkError(NetworkError error);
  void ShowError(NetworkError error);
  /// Hides the other indicators and problems.
  void ShowOnly(const Ref<SceneObject>& indicator);
  void ShowMegabytes(const LoadProgress& progress);

  std::vector<std::string> preloadAssets_;
  WiredEvent<float> progressChanged_;
  WiredEvent<> loggedInEvent_;
  WiredEvent<> contentLoaded_;
  Ref<DynamicLocalize> progressText_;
  Ref<SceneObject> connectingIndicator_;
  Ref<SceneObject> downloadingIndicator_;
  Ref<SceneObject> loadingIndicator_;
  Ref<SceneObject> storageProblem_;
  Ref<SceneObject> storageFull_;
  Ref<SceneObject> damagedContent_;
  Ref<ServerErrorDisplay> serverErrorDisplay_;
  Ref<SceneObject> shown_;  // the indicator or problem, or none while an error has its panel
  bool hasServerError_ = false;
  bool isDownloading_ = false;
  bool isServerAway_ = false;
  uint64_t bytesSeen_ = 0;
  double bytesTime_ = 0;  // when the last ones arrived or found no place, in real seconds
};

}  // namespace game
