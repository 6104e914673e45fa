#include "protocol/leagues.h"

#include <algorithm>

namespace game {
namespace {

const dtos::league::LeagueMember* FindMember(const dtos::league::League& league, std::string_view playerId) {
  const auto found = std::ranges::find(league.members(), playerId, &dtos::league::LeagueMember::playerid);
  return found != league.members().end() ? &*found : nullptr;
}

}  // namespace

std::optional<int32_t> TryGetPlayerScore(const dtos::league::League& league, std::string_view playerId) {
  const dtos::league::LeagueMember* member = FindMember(league, playerId);
  return member ? std::optional(member->elo()) : std::nullopt;
}

std::optional<int32_t> TryGetPlayerRank(const dtos::league::League& league, std::string_view playerId) {
  const dtos::league::LeagueMember* member = FindMember(league, playerId);
  return member && member->rank() > 0 ? std::optional(member->rank()) : std::nullopt;
}

}  // namespace game
