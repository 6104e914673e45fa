#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

namespace game {

/// Who may read a file.
enum class FileAccess { Everyone, OwnerOnly };

/// Throws if the file can't be read.
std::string ReadFile(const std::filesystem::path& file);

/// Creates or overwrites a file. Throws if that fails.
void WriteFile(const std::filesystem::path& file, std::string_view bytes);

/// Creates or replaces a file, and creates its folders. Whenever the process or the machine stops, the file holds
/// either all of the old bytes or all of the new ones. They are written to `<file>.tmp` first, which never has more
/// than the given permissions. One writer at a time for each file. Throws if it fails.
void ReplaceFile(const std::filesystem::path& file, std::string_view bytes, FileAccess access = FileAccess::Everyone);

/// The files in a folder and below it, sorted by path. A missing folder has none.
std::vector<std::filesystem::path> ListFiles(const std::filesystem::path& folder);

}  // namespace game
