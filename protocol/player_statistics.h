#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>

namespace game {

/// What a player has achieved, as their public profile tells.
struct PlayerStatistics {
  int64_t Units = 0;      // that they own
  int64_t Campaigns = 0;  // that they have finished on the first difficulty, without the beginners' campaign
  int64_t Sieges = 0;     // that they have won, each counted once

  bool operator==(const PlayerStatistics&) const = default;
};

/// The numbers in the profile's document, by their names. There, the units don't include the three of a new player, and
/// the campaigns include the one that is being played.
using ProfileNumbers = std::map<std::string, int64_t, std::less<>>;

ProfileNumbers ToProfileNumbers(const PlayerStatistics& statistics);
/// Missing numbers count as 0.
PlayerStatistics FromProfileNumbers(const ProfileNumbers& numbers);

}  // namespace game
