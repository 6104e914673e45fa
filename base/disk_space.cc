/*
 * Looks for the nearest ancestor folder that exists and asks about its disk, since a missing path
 * can't be queried.
 */
#include "base/disk_space.h"

#include <system_error>

namespace game {

bool HasSpace(std::filesystem::path folder, uintmax_t bytes) {
  std::error_code error;
  while (!std::filesystem::exists(folder, error) && folder.has_relative_path()) folder = folder.parent_path();
  const std::filesystem::space_info space = std::filesystem::space(folder, error);
  return error || space.available >= bytes;
}

}  // namespace game
