// What the table of a league says of a player. Of several rows of one player the first counts.
#pragma once

#include <optional>
#include <string_view>

#include "schemas/protocol/league.pb.h"

namespace game {

std::optional<int32_t> TryGetPlayerScore(const dtos::league::League& league, std::string_view playerId);
/// None also for players who have no rank yet.
std::optional<int32_t> TryGetPlayerRank(const dtos::league::League& league, std::string_view playerId);

}  // namespace game
