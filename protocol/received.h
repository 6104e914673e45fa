#pragma once

#include <chrono>

namespace game {

/// A moment on the device's clock.
using UtcTime = std::chrono::system_clock::time_point;

/// A message with the moment at which it was received, because servers tell how long things last from then on.
template <class T>
struct Received {
  T Message;
  UtcTime At;
};

}  // namespace game
