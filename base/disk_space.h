#pragma once

#include <cstdint>
#include <filesystem>

namespace game {

/// Whether the disk has room for so many bytes in a folder, which may not exist yet. True if nobody knows.
bool HasSpace(std::filesystem::path folder, uintmax_t bytes);

}  // namespace game
