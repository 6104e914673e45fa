#pragma once

#include <filesystem>

namespace game {

/// The project's root, for tests and benchmarks that read its files.
std::filesystem::path SourceFolder();

}  // namespace game
