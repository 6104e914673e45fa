#pragma once

#include <chrono>
#include <cstdint>

#include "base/utc_time.h"
#include "engine/core/routine_scheduler.h"

namespace game {

class NetworkConnection;
class NetworkMessage;

/// Measures a connection's round-trip time while it is open and the application is in the foreground. A lost ping
/// doesn't close the connection.
class Pinger final : public Object {
 public:
  using Milliseconds = std::chrono::duration<double, std::milli>;

  /// In real seconds.
  static constexpr double PING_INTERVAL = 20;
  static constexpr double PING_TIMEOUT = 5;
  static constexpr Milliseconds LOST = Milliseconds::max();

  explicit Pinger(NetworkConnection& connection);

  /// Sends a ping at once, if the connection is open.
  void StartPinging();
  void StopPinging() { pingRoutine_.Stop(); }

  /// Zero before the first answer, and `LOST` if the last ping wasn't answered in time. Answers are read once in a
  /// frame, so it includes the wait for that.
  Milliseconds LatestRTTMs() const { return latestRTT_; }

 private:
  static constexpr int32_t IDLE_PING_ID = -1;

  Routine PingLoop();
  void SendPing();
  void PingPongReceived(const NetworkMessage& pongMessage);
  void NetworkDisconnected();
  void OnApplicationPause(bool paused);

  NetworkConnection& networkConnection_;
  int32_t nextPingId_ = 1;
  int32_t awaitedId_ = IDLE_PING_ID;
  UtcTime sentAt_;
  Milliseconds latestRTT_{0};
  RoutineHandle pingRoutine_;
};

}  // namespace game
