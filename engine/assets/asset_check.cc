/*
 * Loads the packaged assets one by one through an Assets of its own, with the check of terms
 * switched on, and collects the failures instead of stopping at the first.
 */
#include "engine/assets/asset_check.h"

#include <algorithm>

#include "base/text.h"
#include "base/yaml.h"
#include "engine/assets/assets.h"

namespace game {

std::vector<std::string> CheckAssets(const AssetIndex& files, const ClassRegistry& classes,
                                     const Translations& translations) {
  Assets assets(classes, files);
  assets.RequireTerms(&translations);
  std::vector<std::string> mistakes;
  for (const auto& [name, range] : assets.Packaged().Files()) {
    try {
      assets.Load<DescribedObject>(name);
    } catch (const SourceError& error) {
      // One error may hold several lines, and a mistake in a file that others use may come up
      // again with each of them.
      for (const std::string_view line : Split(error.what(), '\n')) {
        if (std::ranges::count(mistakes, line) == 0) mistakes.emplace_back(line);
      }
    } catch (const std::exception& error) {
      mistakes.push_back(name + ":1: " + error.what());
    }
  }
  return mistakes;
}

}  // namespace game
