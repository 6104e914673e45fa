// What keeps the client from the server or the player from their account, and is told to the player. Receivers tell the
// errors apart by `Code`.
#pragma once

#include <string_view>

namespace game {

struct NetworkError {
  int Code = 0;
  std::string_view Tag;

  bool operator==(const NetworkError&) const = default;
};

/// The server refused a registration, a login or a request.
struct UnknownNetworkError {
  static constexpr int CODE = 1;
  static constexpr NetworkError DefaultInstance{CODE, "cat_servererror"};
};

/// No server serves this version of the client.
struct UpdateRequiredError {
  static constexpr int CODE = 2;
  static constexpr NetworkError DefaultInstance{CODE, "cat_gameupdate"};
};

struct UserBannedError {
  static constexpr int CODE = 3;
  static constexpr NetworkError DefaultInstance{CODE, "cat_banned"};
};

/// The routing document says so, or the server refuses connections.
struct ServerMaintenanceError {
  static constexpr int CODE = 4;
  static constexpr NetworkError DefaultInstance{CODE, "cat_maint"};
};

/// The routing host or the server can't be reached. The connection keeps trying.
struct ConnectionError {
  static constexpr int CODE = 5;
  static constexpr NetworkError DefaultInstance{CODE, "cat_connection"};
};

/// The server has newer game data than the client has loaded.
struct ConfigUpdateRequiredError {
  static constexpr int CODE = 6;
  static constexpr NetworkError DefaultInstance{CODE, "cat_configupdate"};
};

/// The server runs another version of the simulation.
struct GameModelVersionMismatchError {
  static constexpr int CODE = 7;
  static constexpr NetworkError DefaultInstance{CODE, "cat_gamemodelversionmismatch"};
};

/// The server doesn't know the account on this device.
struct AccountUnknownError {
  static constexpr int CODE = 8;
  static constexpr NetworkError DefaultInstance{CODE, "cat_accountunknown"};
};

/// The device can't read or keep an account, so none is registered.
struct StorageError {
  static constexpr int CODE = 9;
  static constexpr NetworkError DefaultInstance{CODE, "cat_storage"};
};

/// The same, because its disk is full.
struct StorageFullError {
  static constexpr int CODE = 10;
  static constexpr NetworkError DefaultInstance{CODE, "cat_storagefull"};
};

}  // namespace game
