#pragma once

#include <asio/executor_work_guard.hpp>
#include <asio/io_context.hpp>
#include <asio/steady_timer.hpp>
#include <chrono>
#include <functional>
#include <thread>
#include <vector>

namespace game::server {

/// An Asio context with the threads that run it. An exception from a handler is logged, and the loop goes on.
class EventLoop {
 public:
  /// Returns the time until its next call.
  using Tick = std::function<std::chrono::nanoseconds()>;
  enum class Priority { Normal, Low };

  EventLoop() : keepRunning_(context_.get_executor()), timer_(context_) {}
  ~EventLoop() { Stop(); }

  asio::io_context& Context() { return context_; }

  /// Call this at most once, before `Start`.
  void Repeat(Tick tick);
  void Start(unsigned threadCount = 1, Priority priority = Priority::Normal);
  /// Waits for the handlers that are running. Those that haven't begun never will.
  void Stop();

 private:
  void ScheduleTick(std::chrono::nanoseconds delay);
  void Run();

  asio::io_context context_;
  asio::executor_work_guard<asio::io_context::executor_type> keepRunning_;
  asio::steady_timer timer_;
  Tick tick_;
  std::vector<std::jthread> threads_;
};

}  // namespace game::server
