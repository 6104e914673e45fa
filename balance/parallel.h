#pragma once

#include <cstdint>
#include <functional>

namespace game {

/// Calls `work` with the numbers from 0 up to `count`, on several threads. Rethrows an error once all threads have
/// ended.
void RunParallel(int32_t count, int32_t threads, const std::function<void(int32_t)>& work);

}  // namespace game
