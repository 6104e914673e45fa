/*
 * Runs an Asio context on its own threads and repeats a tick on a timer, where each tick returns
 * the delay before the next.
 */
#include "server/network/event_loop.h"

#include <sys/resource.h>
#include <unistd.h>

#include <exception>
#include <utility>

#include "base/log.h"
#include "base/scope_exit.h"

namespace game::server {

void EventLoop::Repeat(Tick tick) {
  tick_ = std::move(tick);
  ScheduleTick({});
}

void EventLoop::Start(unsigned threadCount, Priority priority) {
  for (unsigned i = 0; i < threadCount; ++i) {
    threads_.emplace_back([this, priority] {
      if (priority == Priority::Low) setpriority(PRIO_PROCESS, static_cast<id_t>(gettid()), 10);
      Run();
    });
  }
}

void EventLoop::Stop() {
  context_.stop();
  // Destroying the jthreads joins them. The context must be stopped first, or the work guard would
  // keep run() from returning.
  threads_.clear();
}

void EventLoop::ScheduleTick(std::chrono::nanoseconds delay) {
  timer_.expires_after(delay);
  timer_.async_wait([this](asio::error_code) {
    std::chrono::nanoseconds next = std::chrono::milliseconds(100);  // if the tick throws
    // Runs on a throw too, so a failed tick is followed by another after 100 ms.
    const ScopeExit again([&] { ScheduleTick(next); });
    next = tick_();
  });
}

void EventLoop::Run() {
  while (!context_.stopped()) {
    try {
      context_.run();
    } catch (const std::exception& error) {
      Log::Error("[EventLoop] {}", error.what());
    }
  }
}

}  // namespace game::server
