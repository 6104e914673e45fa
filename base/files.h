#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

namespace game {

/// Throws if the file can't be read.
std::string ReadFile(const std::filesystem::path& file);

/// Creates or overwrites a file. Throws if that fails.
void WriteFile(const std::filesystem::path& file, std::string_view bytes);

/// The files in a folder and below it, sorted by path. A missing folder has none.
std::vector<std::filesystem::path> ListFiles(const std::filesystem::path& folder);

}  // namespace game
