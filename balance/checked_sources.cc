#include "balance/checked_sources.h"

#include <fmt/format.h>

#include <stdexcept>

namespace game {

GameData ReadCheckedSources(const std::filesystem::path& folder) {
  GameData sources = ReadGameDataSources(folder);
  for (const DataFinding& finding : CheckGameData(sources)) {
    if (finding.IsError) throw std::runtime_error(finding.Text);
    fmt::print(stderr, "warning: {}\n", finding.Text);
  }
  return sources;
}

}  // namespace game
