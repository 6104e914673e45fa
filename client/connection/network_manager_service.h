#pragma once

#include <functional>
#include <memory>
#include <string>

#include "client/connection/authenticator.h"
#include "client/connection/main_connection.h"
#include "client/connection/maintenance_status.h"
#include "client/connection/pvp_connection.h"
#include "engine/app/services.h"

namespace game {

/// Owns the client's two connections. It starts to connect to the game server as soon as it exists.
class NetworkManagerService final : public Object, public IDisposable {
 public:
  NetworkManagerService(const ClientSettings& settings, const std::shared_ptr<ILinkOpener>& links, Authenticator& auth);
  void Dispose() override;

  MainConnection& Connection() { return connection_; }
  PvpConnection& MultiplayerConnection() { return multiplayerConnection_; }
  MaintenanceStatus& GetMaintenanceStatus() { return maintenanceStatus_; }
  Authenticator& Auth() { return *auth_; }

  /// Connects anew, after an error that the connection doesn't retry by itself.
  void Retry() { connection_.Connect(); }
  /// Calls back at once if a login has told the version, and otherwise at the next login, if the owner still lives.
  void RequestConfigurationVersion(Object* owner, std::function<void(const std::string&)> callback);

  /// The game server's host, never the relay's. Empty before the first attempt to connect.
  const std::string& CurrentServer() const { return connection_.Server(); }
  bool IsStagingServer() const { return CurrentServer().starts_with("stag"); }
  bool IsProductionServer() const { return CurrentServer().starts_with("prod"); }

  /// Where content is downloaded from, as the last login said.
  std::string AssetRootUrl;

  /// For each failed opening of the main connection, and each failed registration or login.
  Signal<NetworkError> ErrorCallbacks;
  /// The server has found another saved game of this player.
  Signal<const std::string& /*authToken*/> LoadGameAvailable;

 private:
  void OnError(NetworkError error);
  void OnLoadGameAvailable(const std::string& authToken);

  MainConnection connection_;
  MaintenanceStatus maintenanceStatus_;
  PvpConnection multiplayerConnection_;
  Ref<Authenticator> auth_;
};

/// The connection to the game server: `ServerConnection().SendMsg(msgtypes::ForgeStart, start)`.
inline MainConnection& ServerConnection() { return Services::Get<NetworkManagerService>().Connection(); }

}  // namespace game
