#pragma once

#include <filesystem>

namespace game {

/// The project's root, for tests and benchmarks that read its files.
std::filesystem::path SourceFolder();
/// The folder of this build, such as build/release.
std::filesystem::path BuildFolder();

}  // namespace game
