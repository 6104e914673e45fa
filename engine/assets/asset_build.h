#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "engine/assets/class_registry.h"

namespace game {

/// Brings a folder of built assets up to date with their sources: builds the files of each `FileKind`, copies the
/// others, and removes what has no source any more. Files from before `builderTime` count as out of date. Returns the
/// mistakes, as "file:line: problem".
std::vector<std::string> BuildAssets(
    const std::filesystem::path& sources, const std::filesystem::path& output, const ClassRegistry& classes,
    std::filesystem::file_time_type builderTime = std::filesystem::file_time_type::min());

}  // namespace game
