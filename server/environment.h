// All that the server takes from outside, apart from its links. A test supplies its own, so that a run repeats exactly.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "base/utc_time.h"

namespace game::server {

/// Either the time of day, which jumps when somebody sets the system's clock, or a steady time, which never does and
/// may start anywhere. Only differences of steady times mean anything.
using Clock = std::function<UtcTime()>;

/// Returns 64 random bits. Tokens are made of them, so a real server needs a cryptographic source.
using RandomSource = std::function<uint64_t()>;

/// Runs slow work away from the thread that serves connections.
class IExecutor {
 public:
  using Completion = std::function<void()>;
  /// Must not throw.
  using Work = std::function<Completion()>;

  virtual ~IExecutor() = default;
  /// Runs `work` on any thread, and afterwards the completion that it returns on the game server's thread. Neither
  /// runs inside this call. The addresses that cause work take turns. The executor's owner stops it before the game
  /// server is destroyed.
  virtual void Run(const std::string& address, Work work) = 0;
};

}  // namespace game::server
