#pragma once

#include <filesystem>

#include "master_data/game_data.h"

namespace game {

/// Reads the game data in a folder of sources. Prints its warnings, and throws if there is an error.
GameData ReadCheckedSources(const std::filesystem::path& folder);

}  // namespace game
