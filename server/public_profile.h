// What anybody may see of a player: a JSON document at "/players/<id>.json" of the content's host.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "master_data/game_data.h"
#include "server/database.h"

namespace game::server {

inline constexpr std::string_view PROFILES_PATH = "/players";

/// The id of the player whose profile has that path.
std::optional<std::string> GetProfileOwner(std::string_view path);

/// Nullopt if there is no such player.
std::optional<std::string> MakePublicProfile(Database& database, const GameData& data, const std::string& playerId);

}  // namespace game::server
