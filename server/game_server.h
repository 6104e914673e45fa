#pragma once

#include <deque>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <stop_token>
#include <string>
#include <unordered_map>
#include <vector>

#include "master_data/battle.h"
#include "schemas/protocol/account.pb.h"
#include "server/connection_pool.h"
#include "server/content_host.h"
#include "server/event_progress.h"
#include "server/features.h"
#include "server/ranked_matches.h"
#include "server/rate_limit.h"
#include "server/tokens.h"

namespace game::server {

class MatchRelay;

/// Serves the clients' main connections: logs players in, and runs each of their requests through its feature's
/// handler exactly once. It has no sockets, threads or clock of its own. Use it from one thread.
class GameServer final : private IConnectionHandler {
 public:
  /// What is referred to must outlive the server.
  struct Dependencies {
    ServerSettings Settings;
    const BattleData& Data;
    ContentHost& Content;
    MatchRelay& Relay;
    Database& Db;
    IExecutor& Executor;
    Clock Now;
    Clock SteadyNow;
    RandomSource RandomBits;
  };

  /// Throws if the game data can't give a new player what they need.
  explicit GameServer(Dependencies dependencies);

  void Accept(std::unique_ptr<ILink> link) { pool_.Accept(std::move(link)); }
  /// Call this about ten times a second.
  void Tick();

  /// For the HTTP host: the public profile of a player, as JSON. Nullopt if there is no such player. The address is
  /// that of whoever asks, for its share of the thread.
  std::optional<std::string> GetPublicProfile(const std::string& address, const std::string& playerId);

  // ---- For the operator

  /// Warns the players 60, 30, 15 and 5 minutes ahead, then disconnects them and lets nobody in until a restart.
  void ScheduleMaintenance(UtcTime start);
  /// Changes an account in a transaction. The player sees it at their next login.
  void EditAccount(const std::string& playerId, const std::function<void(Account&)>& edit);

  // ---- For the features

  const ServerSettings& Settings() const { return dependencies_.Settings; }
  const BattleData& Battles() const { return dependencies_.Data; }
  const GameData& Data() const { return Battles().Data(); }
  const std::string& ConfigurationVersion() const { return dependencies_.Content.Version(); }
  /// The time of day, for all that players see or that is stored.
  UtcTime Now() const { return dependencies_.Now(); }
  /// For measuring how long something takes.
  UtcTime SteadyNow() const { return dependencies_.SteadyNow(); }
  Database& Db() { return dependencies_.Db; }
  IExecutor& Executor() { return dependencies_.Executor; }
  MatchRelay& Relay() { return dependencies_.Relay; }
  Random& Dice() { return random_; }
  Tokens& AccountTokens() { return tokens_; }
  RankedMatches& Matches() { return matches_; }
  const std::shared_ptr<const EventCalendar>& Events() const { return events_; }
  void SetEvents(EventCalendar events) { events_ = std::make_shared<EventCalendar>(std::move(events)); }
  ConnectionPool& Pool() { return pool_; }

  /// Whether maintenance starts too soon for a new match.
  bool IsMaintenanceNear() const;
  /// A number that is different for every login, or 0 if the player isn't connected.
  uint64_t GetSessionNumber(const std::string& playerId) const;
  /// Sends a message at once, if the player is connected. Requests use their own `Push`, which waits for the commit.
  void Push(const std::string& playerId, msgtypes::MsgType type, const google::protobuf::Message& body);
  /// Runs this for everybody who is online, and sends them its answers. Each commit takes a moment, so only a few
  /// players have their turn in each tick.
  void TellEveryone(std::function<void(Request&)> news);
  /// The same for one player, if they are online by then.
  void Tell(const std::string& playerId, std::function<void(Request&)> news);

 private:
  struct Announcement {
    std::function<void(Request&)> News;
    std::vector<std::string> Players;  // who haven't heard it yet
  };

  struct Session {
    Connection* Link = nullptr;
    bool HasRegistered = false;
    // Set by the login.
    Sender Player;
    uint64_t Number = 0;
    uint16_t NewestId = 0;  // of the login and the requests since
    bool HasAsked = false;  // since the login
    bool WasRefused = false;
    // The slow work of the current request. Executors only hold it weakly, so it is freed with the session.
    std::shared_ptr<Request::SlowWork> Work;
    std::stop_source Stop;
  };

  void OnMessage(Connection& connection, ClientMessage message) override;
  void OnRemoved(Connection& connection) override;

  void Register(Session& session, const ClientMessage& message);
  void LogIn(Session& session, const ClientMessage& message);
  /// Whether the same device has given up this link since, and has logged in over a newer one.
  bool IsOvertaken(const Session& session, const std::string& token);
  /// Commits the login and returns the frames to send. Sets the session's player if it succeeded.
  std::string AnswerLogin(Session& session, const dtos::account::Login& login);
  void ForgetRequestsOfEarlierRuns(const std::string& token, uint16_t loginId);

  void Serve(Session& session, ClientMessage message);
  /// Runs a handler or a continuation. Unless that defers the request, it is committed and acknowledged.
  void Run(Session& session, AnsweredRequest record, size_t size, const Request::Continuation& step);
  void Defer(Session& session, AnsweredRequest record, size_t size, Request::SlowWork work);

  Session* FindSession(const std::string& playerId) const;
  void Send(const Request::Pushes& pushes);
  void BeginDay();
  void TellNews();
  void AnnounceMaintenance();

  Dependencies dependencies_;
  Random random_;
  Tokens tokens_;
  RankedMatches matches_;
  std::shared_ptr<const EventCalendar> events_;
  Features features_;
  ConnectionPool pool_;
  std::unordered_map<const Connection*, Session> sessions_;
  std::unordered_map<std::string, Session*> players_;
  RateLimit registrations_;  // by address
  uint64_t loginCount_ = 0;
  std::chrono::sys_days today_;
  std::deque<Announcement> announcements_;
  std::optional<UtcTime> maintenanceStart_;
  std::string maintenanceNotice_;  // the latest one, as a frame
};

}  // namespace game::server
