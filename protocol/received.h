#pragma once

#include "base/utc_time.h"

namespace game {

/// A message with its time of receipt. Durations that the server sends count from that time.
template <class T>
struct Received {
  T Message;
  UtcTime At;
};

}  // namespace game
