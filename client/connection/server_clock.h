#pragma once

#include "base/utc_time.h"

namespace game {

/// `App::Global<ServerClock>()` is known after the first login.
struct ServerClock {
  /// How far it is ahead of the device's clock, which the player may have set wrong.
  UtcTime::duration Ahead{};
};

}  // namespace game
