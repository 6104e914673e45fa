// What keeps the player from the account on this device. They are reported like the errors of the connection.
#pragma once

#include "client/connection/network_error.h"

namespace game {

/// The server doesn't know it.
struct AccountUnknownError {
  static constexpr int CODE = 8;
  static constexpr NetworkError DefaultInstance{CODE, "cat_accountunknown"};
};

/// The device can't read or keep it, so none is registered.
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
