#include "protocol/player_statistics.h"

#include <algorithm>
#include <string_view>

namespace game {
namespace {

constexpr const char* UNITS = "units_found";
constexpr const char* CAMPAIGNS = "highest_campaign_unlocked";
constexpr const char* SIEGES = "campaign_unique_sieges_played";

constexpr int64_t FIRST_UNITS = 3;

}  // namespace

ProfileNumbers ToProfileNumbers(const PlayerStatistics& statistics) {
  return {{UNITS, statistics.Units - FIRST_UNITS}, {CAMPAIGNS, statistics.Campaigns + 1}, {SIEGES, statistics.Sieges}};
}

PlayerStatistics FromProfileNumbers(const ProfileNumbers& numbers) {
  const auto read = [&](std::string_view name, int64_t correction) {
    const auto found = numbers.find(name);
    return std::max<int64_t>(0, (found != numbers.end() ? found->second : 0) + correction);
  };
  return {.Units = read(UNITS, FIRST_UNITS), .Campaigns = read(CAMPAIGNS, -1), .Sieges = read(SIEGES, 0)};
}

}  // namespace game
