#include "client/menus/versus/pvp_connection_flow_behavior.h"

#include "base/log.h"
#include "client/battle/steps/battle_data_keys.h"
#include "client/connection/pvp_connection.h"
#include "client/toolkit/popups/popup.h"
#include "engine/core/clock.h"
#include "protocol/relayed_match.h"
#include "schemas/protocol/match_relay.pb.h"

namespace game {

void PvPConnectionFlowBehavior::Initialize() {
  matchmake_ = MakeOwned<PvPMatchmake>();
  matchmake_->Connected.Subscribe<&PvPConnectionFlowBehavior::Connected>(this);
  matchmake_->Disconnected.Subscribe<&PvPConnectionFlowBehavior::Disconnected>(this);
  matchmake_->MatchNotFound.Subscribe(this, [this] {
    // The relay has given up a match that never began.
    if (firstConnectionMade_ && !matchOnGoing_) return SendEvent(CANCELLED_OUTPUT);
    Fail("pvp_error_match_not_found_title", "pvp_error_match_not_found_message");
  });
  matchmake_->Cancelled.Subscribe(this, [this] { SendEvent(CANCELLED_OUTPUT); });
  PvpConnection& relay = matchmake_->MultiplayerConnection();
  relay.Subscribe(
      msgtypes::MultiplayerMatchStart, this, [this](IncomingMessage) { matchOnGoing_ = true; },
      /*ignoreQueue=*/true);
  relay.Subscribe(
      msgtypes::MultiplayerMatchStartTimeout, this,
      [this](IncomingMessage) {
        // Until the match is built, `PvPMatchSyncFlowBehavior` takes it.
        if (dataChannel_->Has(GAME.ID)) SendEvent(CANCELLED_OUTPUT);
      },
      /*ignoreQueue=*/true);
  matchmake_->SendMatchMakeRequest();
  dataChannel_->Set(PVP_CONNECTION, &relay);
}

void PvPConnectionFlowBehavior::ReceiveInput(const std::string& inputEvent, const EventData&) {
  if (inputEvent == CANCEL_INPUT) matchmake_->CancelMatchMake();
}

void PvPConnectionFlowBehavior::Update(bool) {
  if (!firstConnectionMade_) return matchmake_->Update();
  if (!connected_ && IsTimeReached(Time().RealTime(), abortTime_)) Fail();
}

void PvPConnectionFlowBehavior::Connected(bool success) {
  connected_ = success;
  if (firstConnectionMade_) {
    // The relay sends no frames on a new connection until the player is ready again.
    if (success && dataChannel_->Has(GAME.ID)) {
      matchmake_->MultiplayerConnection().SendMsg(msgtypes::MultiplayerClientReady, dtos::multiplayer::ClientReady());
    }
    return;
  }
  if (!success) return Fail();
  firstConnectionMade_ = true;
  dataChannel_->Set(MATCH_ID, GetMatchSeed(matchmake_->MatchID()));
  dataChannel_->Set(ZOZIZ_DATA_ID, matchmake_->ZozizDataID());
  dataChannel_->Set(PVP_PLAYERCOUNT_PARAMETER, matchmake_->BotMatch() ? 1 : 2);
  SendEvent(CONNECTED_EVENT);
}

void PvPConnectionFlowBehavior::Disconnected() {
  if (!connected_) return;
  // Once the match is built, the relay may count the player as ready until it notices that the link is dead, and start
  // without them. They would lose a match that they never saw. So they come back to it.
  if (!dataChannel_->Has(GAME.ID)) {
    Log::Warning("[PvPConnectionFlowBehavior] Disconnected before match went live, cancelling");
    return SendEvent(CANCELLED_OUTPUT);
  }
  abortTime_ = Time().RealTime() + ABORT_TIMEOUT;
  connected_ = false;
}

void PvPConnectionFlowBehavior::Fail(const char* title, const char* message) {
  SendEvent(CONNECTION_FAILED_EVENT, {{Popup::TITLE_DATA_KEY, title}, {Popup::MESSAGE_DATA_KEY, message}});
}

void PvPConnectionFlowBehavior::Dispose() {
  if (const Owned<PvPMatchmake> matchmake = std::move(matchmake_)) matchmake->Dispose();
  for (const std::string_view id : {MATCH_ID.ID, ZOZIZ_DATA_ID.ID, PLAYERS.ID, PVP_CONNECTION.ID})
    dataChannel_->Unset(id);
}

}  // namespace game
