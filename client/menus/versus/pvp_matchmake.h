#pragma once

#include <string>

#include "client/connection/server_request.h"
#include "schemas/protocol/matchmaking.pb.h"

namespace game {

class PvpConnection;

/// One attempt to find a ranked match. It asks the game server, connects to the relay that the server names, and logs
/// in there again after every break. It has no time-out. If the connection to the game server breaks meanwhile, it
/// gives up; if that was down from the start, the search begins as soon as it is back. A handler of its signals may
/// dispose and destroy it.
class PvPMatchmake final : public Object {
 public:
  PvPMatchmake();

  void SendMatchMakeRequest();
  /// `Cancelled` follows when the server has answered. It is too late once a match is found.
  void CancelMatchMake();
  /// In every frame, until the first login.
  void Update();
  /// Closes the connection to the relay.
  void Dispose();

  // Empty and false until a match is found.
  const std::string& MatchID() const { return matchData_.matchid(); }
  const std::string& ZozizDataID() const { return matchData_.arenaid(); }
  bool BotMatch() const { return matchData_.bots(); }

  PvpConnection& MultiplayerConnection() const { return *multiplayerConnection_; }

  /// True for each login that the relay accepts, and false for each failure on the way there.
  Signal<bool> Connected;
  Signal<> Disconnected;
  /// The relay has refused the login. It follows `Connected`.
  Signal<> MatchNotFound;
  Signal<> Cancelled;

 private:
  void MatchmakeStarted();
  void MatchmakeData(const dtos::matchmake::PvPMatchData& data);
  void MatchmakeCancelled();
  void ServerConnectionOpened();
  void ServerConnectionOpenFailed();
  void ServerConnectionDisconnected();
  void PVPLoggedIn();
  void PVPLoginFailure();

  Ref<MainConnection> mainConnection_;
  Ref<PvpConnection> multiplayerConnection_;
  dtos::matchmake::PvPMatchData matchData_;
  ServerRequest search_;
  ServerRequest cancel_;
  bool wasOnline_ = false;
  bool waiting_ = false;
  bool matchStarted_ = false;
};

}  // namespace game
