#pragma once

#include <filesystem>

#include "master_data/game_data.h"

namespace game {

/// Reads the documents as designers write them: "sieges" comes from the file sieges.yaml, or from all such files in
/// the folder sieges and below, by their names. What has neither stays empty.
GameData ReadSources(const std::filesystem::path& folder);

/// Writes and reads the documents as the game loads them: "sieges" is the file sieges.config.
void WriteDocuments(const GameData& data, const std::filesystem::path& folder);
GameData ReadDocuments(const std::filesystem::path& folder);

}  // namespace game
