#pragma once

#include <chrono>

namespace game {

/// A moment on the device's clock.
using UtcTime = std::chrono::system_clock::time_point;

/// A message with its time of receipt. Durations that the server sends count from that time.
template <class T>
struct Received {
  T Message;
  UtcTime At;
};

}  // namespace game
