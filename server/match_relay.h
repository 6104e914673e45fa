#pragma once

#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <unordered_map>
#include <vector>

#include "server/connection_pool.h"
#include "server/match_room.h"

namespace game::server {

/// Serves the clients' relay connections. It never touches the database, so on a thread of its own no commit can make
/// a frame late. Use it from one thread, except for `Open`.
class MatchRelay final : private IConnectionHandler {
 public:
  /// The data must outlive the relay. The clock must be steady.
  MatchRelay(const RelaySettings& settings, const BattleData& data, Clock clock);

  /// Lets the match's players log in. Any thread may call this.
  void Open(std::shared_ptr<RankedMatch> match);

  void Accept(std::unique_ptr<ILink> link) { pool_.Accept(std::move(link)); }
  /// Sends what is due, and returns how soon it must be called again.
  UtcTime::duration Tick();

  size_t MatchCount() const { return rooms_.size(); }
  ConnectionPool& Pool() { return pool_; }

 private:
  struct Membership {
    std::string MatchId;
    size_t Seat;
    std::string PlayerId;
  };

  void OnMessage(Connection& connection, ClientMessage message) override;
  void OnRemoved(Connection& connection) override;

  void LogIn(Connection& connection, const std::string& body);
  void TakeOpenedMatches();
  MatchRoom* FindRoom(const std::string& matchId);

  RelaySettings settings_;
  const BattleData& data_;
  Clock clock_;
  ConnectionPool pool_;
  std::map<std::string, MatchRoom> rooms_;  // by match id
  std::unordered_map<Connection*, Membership> members_;
  UtcTime nextPoolTick_;

  std::mutex openedMutex_;
  std::vector<std::shared_ptr<RankedMatch>> opened_;
};

}  // namespace game::server
