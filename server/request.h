#pragma once

#include <functional>
#include <stop_token>
#include <string>
#include <utility>
#include <vector>

#include "base/utc_time.h"
#include "server/messages.h"
#include "server/transaction.h"

namespace game::server {

class GameServer;

/// Who sent a request, as the connection's login established it.
struct Sender {
  std::string PlayerId;
  std::string Token;
  std::string Address;
};

/// A request while it is handled, in a transaction of its own. When the handler returns, the changes are committed,
/// and then the answers, the `Ack` and the pushes are sent. If it throws, nothing changes and the client gets a
/// `ServiceError`, which ends its session. That is for cheats: an honest player can be too late or too early, and gets
/// the present state or the protocol's own failure message.
class Request {
 public:
  using Continuation = std::function<void(Request&)>;
  /// Runs on another thread, so it may only use its own copies and the game data. It may throw like a handler.
  using SlowWork = std::function<Continuation(const std::stop_token&)>;

  Request(GameServer& server, Database& database, Sender sender)
      : server_(server), transaction_(database), sender_(std::move(sender)) {}

  GameServer& Server() { return server_; }
  Transaction& Changes() { return transaction_; }
  Database& Db() { return transaction_.Db(); }
  const Sender& From() const { return sender_; }
  /// The sender's account.
  Account& Player() { return transaction_.GetAccount(sender_.PlayerId); }

  void Answer(msgtypes::MsgType type, const google::protobuf::Message& body) { answers_ += ToFrame(type, body); }

  /// For any player, if they are connected.
  void Push(const std::string& playerId, msgtypes::MsgType type, const google::protobuf::Message& body) {
    pushes_.emplace_back(playerId, ToFrame(type, body));
  }

  /// Finishes the request later, with the continuation that the work returns; what was done so far is dropped.
  /// If the connection closes meanwhile, the work is asked to stop, and the client sends the request again.
  void Defer(SlowWork work) { deferred_ = std::move(work); }

 private:
  friend class GameServer;
  using Pushes = std::vector<std::pair<std::string, std::string>>;  // player ids and frames

  GameServer& server_;
  Transaction transaction_;
  Sender sender_;
  std::string answers_;
  Pushes pushes_;
  SlowWork deferred_;
};

}  // namespace game::server
