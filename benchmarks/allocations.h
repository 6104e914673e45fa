#pragma once

#include <cstdint>

namespace game {

/// How often the program has allocated memory. It counts in the thread that asks.
int64_t CountAllocations();

}  // namespace game
