#pragma once

#include <string>
#include <vector>

#include "engine/assets/bundle_file.h"
#include "engine/assets/class_registry.h"
#include "engine/localization/translations.h"

namespace game {

/// Loads every one of the built assets. Returns the mistakes, as "asset:line: problem".
std::vector<std::string> CheckAssets(const AssetIndex& files, const ClassRegistry& classes,
                                     const Translations& translations);

}  // namespace game
