#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "master_data/battle.h"
#include "server/connection.h"
#include "server/ranked_match.h"
#include "server/settings.h"

namespace game::server {

/// One match on the relay: gathers its players, then sends them one frame of input after another. Players are
/// identified by the index of their seat.
class MatchRoom {
 public:
  /// The input that one player may send, in bytes. It bounds the history, and with it a record and a `MatchStart`.
  /// A finger that drags all the time takes about 2 KB a second. Each frame refills the reserve, but never beyond its
  /// size: a larger burst could overflow the opponent's `ConnectionLimits::MaxUnsent` and disconnect them.
  static constexpr size_t INPUT_RESERVE = 64 << 10;
  static constexpr size_t INPUT_PER_FRAME = 512;
  static constexpr size_t INPUT_PER_MATCH = 2 << 20;

  MatchRoom(std::shared_ptr<RankedMatch> match, const BattleData& data, const RelaySettings& settings, UtcTime now);

  const MatchTicket& Ticket() const { return match_->Ticket(); }
  bool IsClosed() const { return isClosed_; }

  /// Returns the seat. Replaces the player's earlier connection, if it is still there. Throws `Refusal`.
  size_t LogIn(Connection& connection, const dtos::multiplayer::Login& login, UtcTime now);
  void OnReady(size_t seat, UtcTime now);
  /// Drops what the seat may not send.
  void OnInput(size_t seat, const core::MultiplayerInput& input);
  void OnMatchEnd(size_t seat);
  void OnDisconnected(size_t seat, const Connection& connection, UtcTime now);
  /// The player has started another match, and won't come back.
  void Remove(const std::string& playerId, UtcTime now);

  /// Sends the frames that are due, and closes the match when nobody needs it any more. Returns when the next frame
  /// is due.
  UtcTime Tick(UtcTime now);

 private:
  struct Occupant {
    Connection* Link = nullptr;
    std::optional<core::ZozizPlayer> Player;  // fixed by the first login
    // These two are about the current connection.
    bool IsReady = false;
    bool IsReceiving = false;  // has been sent the history, and gets each new frame
    bool HasEnded = false;
    bool HasLeft = false;
    std::optional<UtcTime> AbsentSince;  // set when the others are told that the player is offline
    UtcTime NextHistoryAt = UtcTime::min();
  };
  /// The bytes of input that a player may still send.
  struct InputAllowance {
    size_t Now = INPUT_RESERVE;
    size_t InMatch = INPUT_PER_MATCH;
  };
  struct PendingFrame {
    std::map<std::pair<int32_t, int32_t>, std::string> Inputs;  // by player number and the sender's frame
    std::map<int32_t, int32_t> CommandCounts;                   // by player number
  };

  /// Goes on with a match of the server's last run, whose players have yet to come back.
  void Resume(UtcTime now);
  void TickBeforeStart(UtcTime now);
  void AnnouncePlayers(UtcTime now);
  void Start(UtcTime now);
  /// Sends the frames so far to those who are ready and don't have them yet.
  void SendHistories(UtcTime now);
  void SendFrame();
  void MarkAbsent(size_t seat, UtcTime now);
  void SendStatus(size_t seat, bool isOnline);
  bool IsAnybodyPlaying(UtcTime now) const;
  void Close();

  std::shared_ptr<RankedMatch> match_;
  const BattleData& data_;
  const RelaySettings& settings_;
  UtcTime::duration frameDuration_;
  UtcTime openedAt_;
  std::vector<Occupant> occupants_;
  std::optional<UtcTime> completeAt_;  // when the last player logged in
  std::optional<UtcTime> announcedAt_;
  bool isClosed_ = false;

  std::optional<UtcTime> startedAt_;
  std::vector<core::ZozizPlayer> players_;  // by player number
  std::vector<InputAllowance> allowances_;  // by player number
  int32_t nextFrame_ = 0;
  std::map<int32_t, PendingFrame> pending_;
};

}  // namespace game::server
