// The documents that only the client reads, and that are made with its classes.
#pragma once

#include <filesystem>
#include <iosfwd>
#include <set>
#include <string>
#include <vector>

#include "base/yaml.h"

namespace game {

class Assets;
class ClassRegistry;

/// The document "resources". Each packaged asset is in it, with its path as its UID.
std::string MakeCatalogue(Assets& assets);

/// The YAML files of the flow in a folder.
std::vector<YamlNode> LoadFlowSources(const std::filesystem::path& folder);

/// The registered classes that no YAML file in the folder names.
std::set<std::string> FindUnusedClasses(const std::filesystem::path& folder, const ClassRegistry& classes);

/// Writes the flow, the catalogue, the table of all translations and a list of unused classes into the output folder,
/// and loads every asset that was built into its folder assets/. Mistakes are reported with file and line; then it
/// returns false.
bool BuildClientContent(const std::filesystem::path& sources, const std::filesystem::path& output,
                        std::ostream& report);

}  // namespace game
