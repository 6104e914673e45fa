#pragma once

#include <cstddef>
#include <deque>
#include <string>
#include <unordered_map>

#include "base/utc_time.h"

namespace game::server {

/// How often each player, or each address, may do something within a period. A restart forgets what they did before.
class RateLimit {
 public:
  RateLimit(size_t count, UtcTime::duration period) : count_(count), period_(period) {}

  /// Counts this time, which must be a steady one, unless the user has used up the limit. Then it returns false.
  bool Use(const std::string& user, UtcTime now) {
    if (!IsRecent(tidiedAt_, now)) {
      std::erase_if(times_, [&](const auto& entry) { return !IsRecent(entry.second.back(), now); });
      tidiedAt_ = now;
    }
    std::deque<UtcTime>& times = times_[user];
    std::erase_if(times, [&](UtcTime time) { return !IsRecent(time, now); });
    if (times.size() >= count_) return false;
    times.push_back(now);
    return true;
  }

 private:
  bool IsRecent(UtcTime time, UtcTime now) const { return time > now - period_; }

  size_t count_;
  UtcTime::duration period_;
  std::unordered_map<std::string, std::deque<UtcTime>> times_;  // none of them is empty
  UtcTime tidiedAt_;
};

}  // namespace game::server
