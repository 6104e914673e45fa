#include "client/menus/versus/match_start_steps.h"

#include <algorithm>

#include "base/log.h"
#include "client/battle/steps/battle_data_keys.h"
#include "client/connection/network_manager_service.h"
#include "client/menus/versus/pvp_connection_flow_behavior.h"
#include "client/player/data/player_data_service.h"
#include "engine/core/clock.h"
#include "schemas/input.pb.h"

namespace game {

void PvPMatchSyncFlowBehavior::Initialize() {
  expectedPlayerCount_ = dataChannel_->Get(PVP_PLAYERCOUNT_PARAMETER, 1);
  PvpConnection& relay = Services::Get<NetworkManagerService>().MultiplayerConnection();
  relay.Subscribe(
      msgtypes::MultiplayerMatchStartTimeout, this,
      [this](IncomingMessage) { OnReceivedMultiplayerMatchStartTimeout(); }, /*ignoreQueue=*/true);
  relay.Subscribe<&PvPMatchSyncFlowBehavior::OnReceivedPlayersConnectedMessage>(msgtypes::MultiplayerPlayersConnected,
                                                                                this,
                                                                                /*ignoreQueue=*/true);
}

void PvPMatchSyncFlowBehavior::OnReceivedPlayersConnectedMessage(const dtos::multiplayer::PlayersConnected& connected) {
  Log::Info("[PvPMatchSyncFlowBehavior] Received data for match: {}", ToLogText(connected));
  for (const std::string& bytes : connected.registerdata()) {
    core::MultiplayerRegister registration;
    if (!registration.ParseFromString(bytes)) {
      Log::Error("[PvPMatchSyncFlowBehavior] Received player data that can't be read");
      return GiveUp();
    }
    Log::Info("[PvPMatchSyncFlowBehavior] Received player data for match: {}", ToLogText(registration));
    Register(registration.player());
  }
}

void PvPMatchSyncFlowBehavior::Register(const core::ZozizPlayer& player) {
  const auto isSame = [&](const auto& known) { return known->PlayerData().playerid() == player.playerid(); };
  if (std::ranges::any_of(players_, isSame)) {
    Log::Error("[PvPMatchSyncFlowBehavior] Player already registered with id: {}", player.playerid());
  } else if (player.playerid() == Services::Get<PlayerDataService>().PlayerID()) {
    players_.push_back(std::make_shared<HumanPlayerController>(player));
  } else {
    players_.push_back(std::make_shared<RemotePlayerController>(player));
  }
}

void PvPMatchSyncFlowBehavior::OnReceivedMultiplayerMatchStartTimeout() {
  Log::Error("[PvPMatchSyncFlowBehavior] Received a timeout from pvp server... ");
  GiveUp();
}

void PvPMatchSyncFlowBehavior::GiveUp() {
  players_.clear();
  SendEvent(TIMEOUT_EVENT);
}

void PvPMatchSyncFlowBehavior::Update(bool) {
  if (std::ssize(players_) < expectedPlayerCount_) return;
  Log::Info("[PvPMatchSyncFlowBehavior] Synced {0} players.", players_.size());
  dataChannel_->Set(PLAYERS, players_);
  SendEvent(SYNCED_EVENT);
}

void PvPWaitingForPlayersBehavior::Initialize() {
  multiplayerConnection_ = dataChannel_->Get(PVP_CONNECTION);
  if (!multiplayerConnection_) {
    Log::Info(
        "[PvPWaitingForPlayersBehavior] PVP connection not detected, assuming bot match... skipping waiting for "
        "opponents.");
    return SendEvent(READY_EVENT);
  }
  readyTime_ = Time().RealTime() + settings_.minimumseconds();
  multiplayerConnection_->Subscribe(msgtypes::MultiplayerMatchStart, this, [this](IncomingMessage) {
    Log::Info("[PvPWaitingForPlayersBehavior] All opponents ready, received match start...");
    SendEvent(READY_EVENT);
  });
}

void PvPWaitingForPlayersBehavior::Update(bool) {
  if (isReady_ || !multiplayerConnection_ || !dataChannel_->Get(GAME) || Time().RealTime() < readyTime_) return;
  isReady_ = true;
  multiplayerConnection_->SendMsg(msgtypes::MultiplayerClientReady, dtos::multiplayer::ClientReady());
}

}  // namespace game
