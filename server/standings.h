// Where players stand in ranked play: their ratings, arenas and leagues.
#pragma once

#include <optional>
#include <string>

#include "base/utc_time.h"
#include "master_data/game_data.h"
#include "schemas/protocol/league.pb.h"
#include "server/transaction.h"

namespace game::server {

/// The player's arena. For an id that the game data doesn't have (any more), the one that their rating reaches.
const core::Arena& GetArena(const Account& account, const core::CampaignLibrary& library);

/// The winner's gain, which is also the loser's loss: the less likely the win was, the more.
int32_t GetRatingStake(int32_t winnerRating, int32_t loserRating, int32_t maxChange);

/// The league tables. A season starts when the first player joins a league after the previous one has ended; all its
/// leagues end together. A league takes players who are in the same arena when they join. Only those who play a ranked
/// match during the season have a rank in the end, and so a reward.
class Standings {
 public:
  static void CreateTables(Database& database);

  Standings(Database& database, const GameData& data, UtcTime now);

  /// Moves the player between arenas and in their running league as needed. Ratings stop at 0, so this returns the
  /// change that was made.
  int32_t ChangeRating(Account& account, int32_t change);

  /// The rating, the arena, the running league, and the ended leagues whose rewards are unclaimed.
  dtos::league::Player GetPlayerData(const Account& account);
  /// Does nothing if the player is in a running league, or hasn't unlocked ranked play.
  void JoinLeague(const Account& account);
  /// For a ranked match that starts now. The player joins a league if they are in none.
  void CountMatch(const Account& account);
  /// Nullopt unless the player is a member.
  std::optional<dtos::league::League> GetLeague(const std::string& leagueId, const std::string& playerId);
  /// The arena whose players the league took.
  int32_t GetArenaId(const std::string& leagueId);
  /// Marks the player's reward as claimed. Returns false if it was already, or the league is still running.
  bool Claim(const std::string& leagueId, const std::string& playerId);

 private:
  int64_t Seconds() const { return ToEpochSeconds(now_); }
  /// Of a season that starts now.
  int64_t GetEndOfSeason() const { return Seconds() + int64_t{data_.economy.leagues().seasonhours()} * 3600; }
  int64_t FindOrCreateLeague(int32_t arenaId);

  Database& database_;
  const GameData& data_;
  UtcTime now_;
};

}  // namespace game::server
