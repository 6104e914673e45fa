#pragma once

#include <functional>
#include <string>

#include "client/connection/network_error.h"
#include "engine/core/signal.h"

namespace game {

class NetworkManagerService;

/// Logs the player in on the main connection. It needs the player's data, so a higher library provides this service.
class Authenticator : public Object {
 public:
  /// Called once, while the network manager is being made, before it connects.
  virtual void Attach(NetworkManagerService& network) = 0;

  /// Calls back at once if a login has told the version, and otherwise at the next login, if the owner still lives.
  virtual void RequestConfigurationVersion(Object* owner, std::function<void(const std::string&)> callback) = 0;

  /// The account token of another saved game that the player may load. Empty if none was found.
  std::string LoadGameAuthTokenAvailable;
  /// Whether that game was found by a code from another device, not by the platform account.
  bool IsLoadGameFoundByCode = false;

  Signal<NetworkError> ServerErrorCallbacks;
  Signal<const std::string& /*authToken*/> LoadGameAvailable;
  Signal<> ReloadRequested;
};

}  // namespace game
