#pragma once

#include <cstdint>
#include <mutex>
#include <string>
#include <utility>
#include <vector>

#include "schemas/players.pb.h"
#include "schemas/protocol/match_relay.pb.h"

namespace game::server {

/// A human player's place in a match, with what their account allowed when the match was found.
struct Seat {
  std::string SessionId;     // the secret that the player logs in to the relay with
  core::ZozizPlayer Player;  // without an army
  std::vector<core::PlayableArmy> Armies;
};

/// What matchmaking decides.
struct MatchTicket {
  std::string Id;
  int64_t Number = 0;  // later matches have higher numbers
  std::string BattleId;
  std::string Variation;
  std::vector<Seat> Seats;  // with only one, bots take the map's other sides
};

/// The one object that the game server and the relay share: the relay writes down what it sends, and the game server
/// validates records against that. Thread-safe.
class RankedMatch {
 public:
  struct History {
    std::vector<core::ZozizPlayer> Players;  // including bots; empty until the match starts
    std::string Frames;                      // a serialised `MatchStart` with all frames so far
  };

  explicit RankedMatch(MatchTicket ticket) : ticket_(std::move(ticket)) {}

  const MatchTicket& Ticket() const { return ticket_; }

  void Start(std::vector<core::ZozizPlayer> players);
  void AddFrame(const dtos::multiplayer::MultiplayerFrame& frame);
  /// No frame follows. `unfinished` are the players who didn't play to the end.
  void Close(std::vector<std::string> unfinished);

  History GetHistory() const;
  bool HasStarted() const;
  bool IsClosed() const;
  std::vector<std::string> UnfinishedPlayers() const;

 private:
  const MatchTicket ticket_;
  mutable std::mutex mutex_;
  History history_;
  bool isClosed_ = false;
  std::vector<std::string> unfinished_;
};

}  // namespace game::server
