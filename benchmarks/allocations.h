#pragma once

#include <cstdint>

namespace game {

/// The number of memory allocations that the calling thread has made.
int64_t CountAllocations();

}  // namespace game
