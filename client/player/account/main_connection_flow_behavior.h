#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "client/connection/network_error.h"
#include "client/flow/flow_behaviour.h"
#include "engine/app/services.h"
#include "schemas/client/flow/account.pb.h"
#include "schemas/protocol/connection.pb.h"

namespace game {

class NetworkManagerService;

inline constexpr DataKey<NetworkError> SERVER_ERROR_PARAMETER{"ServerError"};
inline constexpr DataKey<dtos::listener::DisconnectReason> DISCONNECT_REASON_PARAMETER{"DisconnectReason"};
inline constexpr DataKey<std::string> TOKEN_PARAMETER{"TOKEN"};

/// Makes the services that the main menu needs, waits for them and for the login, and then turns what happens to the
/// main connection into events. After a server error it reports nothing but further errors, so a retry has to enter its
/// node anew.
///
///     Connection:
///       do: [MainConnectionFlowBehavior]
///       on: {Main-Loaded: Menu, Main-Disconnected: OfflinePopup, Main-ServerError: ErrorPopup}
class MainConnectionFlowBehavior final : public FlowBehaviourOf<::MainConnectionFlowBehavior> {
 public:
  static constexpr const char* LOADED_EVENT = "Main-Loaded";
  /// With the terms "TITLE" and "MESSAGE". It waits for the end of a match against another player.
  static constexpr const char* DISCONNECTED_EVENT = "Main-Disconnected";
  /// With `SERVER_ERROR_PARAMETER`.
  static constexpr const char* SERVER_ERROR_EVENT = "Main-ServerError";
  /// With `DISCONNECT_REASON_PARAMETER`. Also for the start of maintenance.
  static constexpr const char* LOGGED_IN_ELSEWHERE_EVENT = "LoggedInElsewhere";
  /// With `TOKEN_PARAMETER`.
  static constexpr const char* LOAD_GAME_AVAILABLE_EVENT = "LoadGameAvailable";

  void Initialize() override;
  void Update(bool active) override;

 private:
  bool AllInitializationServicesInitialized();
  void SendLoaded();
  void WatchStatus();

  void OnServerError(NetworkError error);
  void OnFatalMessage(std::string_view disconnectReason, std::string_view logText);
  void OnNewGameConfig();
  void OnDisconnectPlayer(const dtos::listener::DisconnectPlayer& notice);
  void OnLoadGameAvailable(const std::string& authToken);

  Ref<NetworkManagerService> network_;
  std::vector<Ref<IInitializationService>> initializationServices_;
  Ref<IInitializationService> awaitedService_;  // the last one that was logged as such
  bool isInitialized_ = false;
  bool serverError_ = false;
  bool disconnected_ = false;
  bool wasActive_ = true;
};

}  // namespace game
