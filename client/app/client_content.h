// The documents that only the client reads, and that are made with its classes.
#pragma once

#include <filesystem>
#include <iosfwd>
#include <string>
#include <vector>

#include "base/yaml.h"

namespace game {

class Assets;

/// The document "resources". Each packaged asset is in it, with its path as its UID.
std::string MakeCatalogue(Assets& assets);

/// The YAML files of the flow in a folder.
std::vector<YamlNode> LoadFlowSources(const std::filesystem::path& folder);

/// Writes the flow, the catalogue and the table of all translations into the output folder, and loads every asset that
/// was built into its folder assets/. Mistakes are reported with file and line; then it returns false.
bool BuildClientContent(const std::filesystem::path& sources, const std::filesystem::path& output,
                        std::ostream& report);

}  // namespace game
