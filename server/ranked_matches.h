#pragma once

#include <list>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <utility>
#include <vector>

#include "base/utc_time.h"
#include "schemas/protocol/league.pb.h"
#include "server/ranked_match.h"
#include "server/transaction.h"

namespace game::server {

class GameServer;

/// The game server's list of ranked matches, from when they are found until they are rated. The first valid record
/// rates a match for both players. If none comes, the server judges the match itself, so leaving avoids no defeat.
/// After a restart of the server, but not of the machine, the matches that had started go on.
class RankedMatches {
 public:
  explicit RankedMatches(GameServer& server);

  size_t Count() const { return matches_.size(); }
  /// How many of them the player is in that are still to be rated.
  size_t CountFor(const std::string& playerId) const;
  /// How many of them have a player from that address.
  size_t CountFrom(const std::string& address) const;
  /// Numbers the match, and hands it to the relay.
  std::shared_ptr<const RankedMatch> Open(MatchTicket ticket);
  /// The player's newest match, or null.
  std::shared_ptr<const RankedMatch> FindLatest(const std::string& playerId) const;

  /// The player looks for another match. If their latest one hasn't started, it doesn't have to wait for them.
  void LeaveUnstarted(const std::string& playerId);
  /// Who must not be found a match now: those whose last one is still to start, and for a while those who didn't come
  /// to it. Otherwise somebody who never comes would be everybody's next opponent.
  std::unordered_set<std::string> GetHeldBack() const;

  /// Whether the player's last two opponents didn't come, or one of them cost as much time as two. Forgets them.
  bool TakeLetDowns(const std::string& playerId);

  /// Whether the match was too short for its winner to be paid.
  bool WasTooShort(const RankedResult& judged) const;

  /// By the players' ids.
  using NewStandings = std::vector<std::pair<std::string, dtos::league::Player>>;
  /// Changes the players' ratings and stores the result in their accounts. Returns where they stand now, or nothing if
  /// the match was rated before.
  NewStandings Rate(Transaction& transaction, const RankedResult& judged);

  void Tick();

 private:
  struct Entry {
    std::shared_ptr<RankedMatch> Match;
    UtcTime OpenedAt;
    bool IsCounted = false;  // for the season in which it started
    std::optional<UtcTime> ClosedAt;
    bool IsBeingJudged = false;
  };

  /// How often in a row a player has let others down, and how long they have to wait for that.
  struct Absences {
    int32_t Count = 0;
    UtcTime WaitsUntil;
  };

  std::filesystem::path GetFile(int64_t number) const;
  void TakeUp(const std::filesystem::path& file);
  void Add(std::shared_ptr<RankedMatch> match);
  bool IsRated(int64_t number) const;
  void CountForSeason(const RankedMatch& match);
  void CountAbsence(const std::string& playerId);
  void JudgeInBackground(const std::shared_ptr<RankedMatch>& match);
  /// Rates the match if there is a result, and removes it from the list. While the disk is full, it stays there, and is
  /// judged again later.
  void Finish(const std::shared_ptr<RankedMatch>& match, const std::optional<RankedResult>& judged);

  GameServer& server_;
  std::list<Entry> matches_;  // oldest first
  int64_t lastNumber_ = 0;
  std::unordered_map<std::string, Absences> absences_;  // by player id
  std::unordered_map<std::string, int32_t> letDowns_;   // since the last match that was played, by player id
};

}  // namespace game::server
