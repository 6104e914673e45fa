#include "balance/parallel.h"

#include <atomic>
#include <future>
#include <vector>

namespace game {

void RunParallel(int32_t count, int32_t threads, const std::function<void(int32_t)>& work) {
  std::atomic<int32_t> next = 0;
  const auto takeNext = [&] {
    for (int32_t i = next++; i < count; i = next++) work(i);
  };
  std::vector<std::future<void>> workers;
  for (int32_t i = 0; i < threads; ++i) workers.push_back(std::async(std::launch::async, takeNext));
  for (auto& worker : workers) worker.get();
}

}  // namespace game
