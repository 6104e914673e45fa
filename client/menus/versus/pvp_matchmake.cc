#include "client/menus/versus/pvp_matchmake.h"

#include "base/log.h"
#include "client/connection/network_manager_service.h"
#include "client/player/data/player_data_service.h"
#include "client/player/leagues/league_service.h"
#include "engine/app/engine_callback_service.h"
#include "schemas/input.pb.h"
#include "schemas/protocol/match_relay.pb.h"
#include "simulation/entities/any_utils.h"

namespace game {

PvPMatchmake::PvPMatchmake()
    : mainConnection_(&ServerConnection()),
      multiplayerConnection_(&Services::Get<NetworkManagerService>().MultiplayerConnection()) {
  // Nobody should be matched with a player who isn't looking.
  EngineCallbackService& callbacks = Services::Get<EngineCallbackService>();
  callbacks.ApplicationPauseEvent.Subscribe(this, [this](bool paused) {
    if (paused && waiting_) CancelMatchMake();
  });
  callbacks.ApplicationFocusEvent.Subscribe(this, [this](bool focus) {
    if (!focus && waiting_) CancelMatchMake();
  });

  constexpr bool IGNORE_QUEUE = true;  // what waits there belongs to an earlier attempt
  PvpConnection& relay = *multiplayerConnection_;
  relay.Subscribe(
      msgtypes::MultiplayerLoggedIn, this, [this](IncomingMessage) { PVPLoggedIn(); }, IGNORE_QUEUE);
  relay.Subscribe(
      msgtypes::MultiplayerLoginFailed, this, [this](IncomingMessage) { PVPLoginFailure(); }, IGNORE_QUEUE);
  relay.ConnectionOpened.Subscribe<&PvPMatchmake::ServerConnectionOpened>(this);
  relay.ConnectionOpenFailed.Subscribe(this, [this](NetworkError) { ServerConnectionOpenFailed(); });
  relay.ConnectionDisconnected.Subscribe<&PvPMatchmake::ServerConnectionDisconnected>(this);
  mainConnection_->Subscribe<&PvPMatchmake::MatchmakeData>(msgtypes::PvPMatchData, this, IGNORE_QUEUE);
  search_.Answered.Subscribe<&PvPMatchmake::MatchmakeStarted>(this);
  cancel_.Answered.Subscribe<&PvPMatchmake::MatchmakeCancelled>(this);
}

void PvPMatchmake::Dispose() {
  waiting_ = false;
  search_.Answered.Clear();
  cancel_.Answered.Clear();
  if (mainConnection_) mainConnection_->UnsubscribeAll(this);
  if (!multiplayerConnection_) return;
  multiplayerConnection_->UnsubscribeAll(this);
  multiplayerConnection_->Disconnect("Disposing multiplayer connection", false);
}

// ---- The game server

void PvPMatchmake::SendMatchMakeRequest() {
  Log::Info("[PvPMatchmake] Starting Matchmaking Request");
  search_.Ask(msgtypes::PvPMatchmake, dtos::matchmake::PvPMatchmake(), {msgtypes::PvPMatchmakeResult});
  waiting_ = true;
}

void PvPMatchmake::MatchmakeStarted() {
  const auto* result = search_.Answer<dtos::matchmake::PvPMatchmakeResult>();
  const bool success = result && result->success();
  const bool wait = result && result->wait();
  Log::Info("[PvPMatchmake] MatchmakeStarted (success: {0}, wait: {1})", success, wait);
  if (matchStarted_) {
    // A break had held up the request of an earlier search, and that has found the match. This one would find a second,
    // for which the relay takes the player out of the first.
    if (success || wait) cancel_.Ask(msgtypes::PvPCancelMatchmake, dtos::matchmake::PvPCancelMatchmake());
    return;
  }
  if (success || wait) return;
  Log::Error("[PvPMatchmake] Matchmake failed. No multiplayer servers available.");
  Connected.Raise(false);
}

void PvPMatchmake::MatchmakeData(const dtos::matchmake::PvPMatchData& data) {
  matchStarted_ = true;
  waiting_ = false;
  if (data.matchid().empty()) {
    Log::Error("[PvPMatchmake] Incorrect match-data received");
    return Connected.Raise(false);
  }
  Log::Info("[PvPMatchmake] MatchmakeData received (matchID: {0})", data.matchid());
  Log::Info("[PvPMatchmake] Connecting to multiplayer server ({0}:{1})", data.serverhost(), data.serverport());
  matchData_ = data;
  multiplayerConnection_->Connect(data.serverhost(), static_cast<uint16_t>(data.serverport()));
}

void PvPMatchmake::CancelMatchMake() {
  Log::Info("[PvPMatchmake] Match cancel called");
  if (matchStarted_ || cancel_.IsUnanswered()) return;
  waiting_ = false;
  Log::Info("[PvPMatchmake] Sending matchmake cancel message");
  cancel_.Ask(msgtypes::PvPCancelMatchmake, dtos::matchmake::PvPCancelMatchmake());
}

void PvPMatchmake::MatchmakeCancelled() {
  Log::Info("[PvPMatchmake] Received matchmaking cancelled from the server...");
  if (!matchStarted_) Cancelled.Raise();
}

void PvPMatchmake::Update() {
  wasOnline_ |= mainConnection_->AuthDone;
  if (waiting_ && !wasOnline_) return;
  const bool isSearching = !matchStarted_ && (waiting_ || cancel_.IsUnanswered());
  if (!isSearching || mainConnection_->AuthDone) return;
  Log::Info("[PvPMatchmake] Client connection went down while in matchmaking.. calling it as cancelled.");
  // The connection sends an unanswered request again when it is back, which would put an absent player into a match.
  if (search_.IsUnanswered()) CancelMatchMake();
  Cancelled.Raise();
}

// ---- The relay

void PvPMatchmake::ServerConnectionOpened() {
  Log::Info("[PvPMatchmake] MultiplayerServerConnection ServerConnectionOpened");
  const PlayerDataService& service = Services::Get<PlayerDataService>();
  core::MultiplayerRegister registration;
  core::ZozizPlayer& player = *registration.mutable_player();
  player.set_playerid(service.PlayerID());
  player.set_isdebuguser(service.IsDebugUser());
  if (const auto army = service.ActiveArmy()) *player.mutable_army() = service.MakePlayableArmy(*army);
  player.set_playername(service.Data().UserName);
  player.set_playerelo(Services::Get<LeagueService>().PlayerRating());
  Log::Info("[PvPMatchmake] Logging in (matchID: {}, playerID: {}, army: {})", MatchID(), player.playerid(),
            ToLogText(player.army()));

  dtos::multiplayer::Login login;
  login.set_matchid(matchData_.matchid());
  login.set_sessionid(matchData_.sessionid());
  login.set_playerid(player.playerid());
  login.set_registerdata(ProtoUtils::ToBytes(registration));
  multiplayerConnection_->SendMsg(msgtypes::MultiplayerLogin, std::move(login));
}

void PvPMatchmake::PVPLoggedIn() {
  Log::Info("[PvPMatchmake] PvPLoggedIn (matchID: {0})", MatchID());
  multiplayerConnection_->AuthDone = true;
  Connected.Raise(true);
}

void PvPMatchmake::PVPLoginFailure() {
  multiplayerConnection_->Disconnect("Login failed, disconnecting", false);
  Log::Error("[PvPMatchmake] PVP Login failure");
  Connected.Raise(false);
  MatchNotFound.Raise();
}

void PvPMatchmake::ServerConnectionOpenFailed() {
  Log::Error("[PvPMatchmake] MultiplayerServerConnection ServerConnectionOpenFailed");
  Connected.Raise(false);
}

void PvPMatchmake::ServerConnectionDisconnected() {
  Log::Error("[PvPMatchmake] MultiplayerServerConnection ServerConnectionDisconnected!");
  Disconnected.Raise();
}

}  // namespace game
