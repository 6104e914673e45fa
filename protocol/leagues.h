// Look-ups in a league table. If a player has several rows, the first is used.
#pragma once

#include <optional>
#include <string_view>

#include "schemas/protocol/league.pb.h"

namespace game {

std::optional<int32_t> TryGetPlayerScore(const dtos::league::League& league, std::string_view playerId);
/// Also returns nullopt for a player who has no rank yet.
std::optional<int32_t> TryGetPlayerRank(const dtos::league::League& league, std::string_view playerId);

}  // namespace game
