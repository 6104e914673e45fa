#include "engine/assets/asset_check.h"

#include <algorithm>

#include "base/text.h"
#include "base/yaml.h"
#include "engine/assets/assets.h"

namespace game {

std::vector<std::string> CheckAssets(const std::filesystem::path& folder, const ClassRegistry& classes,
                                     const Translations& translations) {
  Assets assets(classes, folder);
  assets.RequireTerms(&translations);
  std::vector<std::string> mistakes;
  for (const auto& [name, range] : assets.Packaged().Files()) {
    try {
      assets.Load<DescribedObject>(name);
    } catch (const SourceError& error) {
      // Each line starts with the name of an asset.
      for (const std::string_view line : Split(error.what(), '\n')) {
        const std::string mistake = (folder / "").string().append(line);
        if (std::ranges::count(mistakes, mistake) == 0) mistakes.push_back(mistake);
      }
    }
  }
  return mistakes;
}

}  // namespace game
