#pragma once

#include <cstddef>
#include <deque>
#include <functional>
#include <list>
#include <mutex>
#include <string>

namespace game::server {

/// Work that waits for a thread. The clients take turns, so whoever asks for a lot keeps only themselves waiting.
/// Thread-safe.
class FairQueue {
 public:
  /// Must not throw.
  using Work = std::function<void()>;

  /// `maxRunning` is how much work of one client may run at a time.
  explicit FairQueue(size_t maxRunning) : maxRunning_(maxRunning) {}

  void Add(const std::string& client, Work work);
  /// Runs the work whose turn it is. Returns false if there is none, or only from clients whose other work is running.
  bool RunNext();

 private:
  struct Client {
    std::string Name;
    std::deque<Work> Waiting = {};
    size_t Running = 0;
  };

  size_t maxRunning_;
  std::mutex mutex_;
  std::list<Client> clients_;  // in the order of their turns; without those that have no work
};

}  // namespace game::server
