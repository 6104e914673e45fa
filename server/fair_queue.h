#pragma once

#include <cstddef>
#include <deque>
#include <list>
#include <mutex>
#include <optional>
#include <string>
#include <utility>

#include "server/environment.h"

namespace game::server {

/// Work that waits for a thread. The clients take turns, so whoever asks for a lot keeps only themselves waiting.
/// Thread-safe.
class FairQueue {
 public:
  struct Job {
    std::string Client;
    IExecutor::Work Work;
  };

  /// `maxUnfinished` is how many jobs of one client may be under way.
  explicit FairQueue(size_t maxUnfinished) : maxUnfinished_(maxUnfinished) {}

  void Add(Job job);
  /// The job whose turn it is, or nullopt if there is none, or only from clients with enough under way.
  std::optional<Job> Take();
  /// Call this once for each job that was taken, with its client.
  void Finish(const std::string& name);

 private:
  struct Client {
    std::string Name;
    std::deque<IExecutor::Work> Waiting = {};
    size_t Unfinished = 0;
  };

  size_t maxUnfinished_;
  std::mutex mutex_;
  std::list<Client> clients_;  // in the order of their turns; only those with jobs
};

}  // namespace game::server
