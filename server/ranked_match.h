#pragma once

#include <filesystem>
#include <fstream>
#include <mutex>
#include <string>
#include <utility>
#include <vector>

#include "schemas/server/ranked_match.pb.h"

namespace game::server {

/// The one object that the game server and the relay share: the relay writes down what it sends, and the game server
/// validates records against that. Thread-safe.
///
/// A match that has started is also in a file, from which the server's next run goes on with it. Each frame is there
/// before any client gets it. The file isn't synced, so it survives the end of the process, but not a power failure,
/// which may cost it the last frames. So it counts only until the machine starts again.
class RankedMatch {
 public:
  struct History {
    std::vector<core::ZozizPlayer> Players;  // including bots; empty until the match starts
    std::string Frames;                      // a serialised `MatchStart` with all frames so far
  };

  RankedMatch(MatchTicket ticket, std::filesystem::path file) : ticket_(std::move(ticket)), file_(std::move(file)) {}
  /// Goes on with the match in the file. Throws if that may lack frames.
  RankedMatch(StoredMatch stored, std::filesystem::path file);

  const MatchTicket& Ticket() const { return ticket_; }

  /// `dataVersion` is that of the battle data.
  void Start(std::vector<core::ZozizPlayer> players, const std::string& dataVersion);
  void AddFrame(const dtos::multiplayer::MultiplayerFrame& frame);
  /// No frame follows.
  void Close();

  /// The player didn't come, or has left before the start, so there will be no match.
  void AddAbsentee(const std::string& playerId);
  std::vector<std::string> GetAbsentees() const;

  History GetHistory() const;
  bool HasStarted() const;
  bool IsClosed() const;

 private:
  /// Adds the fields to those in the file.
  void Store(const StoredMatch& addition);

  const MatchTicket ticket_;
  const std::filesystem::path file_;
  // Only the relay uses these two.
  std::ofstream stream_;
  bool isStored_ = true;  // false once a write has failed
  mutable std::mutex mutex_;
  History history_;
  std::vector<std::string> absentees_;
  bool isClosed_ = false;
};

}  // namespace game::server
