#pragma once

#include "engine/device/device_facts.h"

namespace game::MemoryHelper {

/// The memory that the application uses, in megabytes, or 0 if the system doesn't tell.
inline int GetMemoryMb() { return static_cast<int>(UsedMemoryBytes() / (1024 * 1024)); }

}  // namespace game::MemoryHelper
