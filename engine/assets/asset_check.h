#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "engine/assets/class_registry.h"
#include "engine/localization/translations.h"

namespace game {

/// Loads every asset in the folder, and returns each mistake once, as "file:line: problem".
std::vector<std::string> CheckAssets(const std::filesystem::path& folder, const ClassRegistry& classes,
                                     const Translations& translations);

}  // namespace game
