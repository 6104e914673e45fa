#pragma once

#include <fmt/core.h>

#include <cstddef>
#include <functional>
#include <string>
#include <utility>
#include <vector>

namespace game {

/// The base of what takes the place of a service that a desktop lacks. It records what it is asked, and answers in the
/// device's next update.
class StandIn {
 public:
  static constexpr size_t MAX_CALLS = 200;

  StandIn(const StandIn&) = delete;
  StandIn& operator=(const StandIn&) = delete;

  /// The latest calls, oldest first, such as "Cancel(3)". Secrets are left out.
  const std::vector<std::string>& Calls() const { return calls_; }
  void ClearCalls() { calls_.clear(); }

  /// Hands over the answers that are waiting, for the caller to run.
  std::vector<std::function<void()>> TakeAnswers() { return std::exchange(answers_, {}); }

  /// While false, every request fails, which is the truth on a desktop. A test sets it to make the stand-in act as on a
  /// phone, and clears it for an outage.
  bool Works = false;

 protected:
  StandIn() = default;
  ~StandIn() = default;

  template <class... Args>
  void Record(fmt::format_string<Args...> format, Args&&... args) {
    if (calls_.size() == MAX_CALLS) calls_.erase(calls_.begin());
    calls_.push_back(fmt::format(format, std::forward<Args>(args)...));
  }
  void AnswerLater(std::function<void()> answer) { answers_.push_back(std::move(answer)); }

 private:
  std::vector<std::string> calls_;
  std::vector<std::function<void()>> answers_;
};

}  // namespace game
