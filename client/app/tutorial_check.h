#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace game {

/// Compares the chapters, steps and tips that templates name with those of tutorial.yaml, in a folder of sources. Each
/// mistake starts with file and line. One of them is a step that no template has.
std::vector<std::string> CheckTutorialReferences(const std::filesystem::path& sources);

}  // namespace game
