#include "client/menus/results/validate_flow_behaviour.h"

#include <stdexcept>

#include "base/log.h"
#include "client/battle/steps/game_flow_behaviour.h"
#include "client/connection/network_manager_service.h"
#include "client/menus/boot/scenes.h"
#include "client/player/account/main_connection_flow_behavior.h"
#include "client/player/data/player_data_service.h"
#include "client/toolkit/popups/popup.h"
#include "engine/assets/codecs.h"
#include "engine/core/clock.h"

namespace game {

void ValidateFlowBehaviour::ReceiveInput(const std::string&, const EventData& eventData) {
  const auto record = eventData->Get(GameFlowBehaviour::RECORD_EVENT_DATA);
  const auto result = eventData->Get(GameFlowBehaviour::RESULT_EVENT_DATA);
  if (!record || !result) {
    throw std::invalid_argument(
        "[ValidateFlowBehaviour] Both a MatchRecord and MatchResult have to be proved to be able to validate");
  }
  if (validating_) throw std::logic_error("[ValidateFlowBehaviour] Already validating");
  clientRecord_ = record;
  clientResult_ = result;
}

void ValidateFlowBehaviour::Update(bool active) {
  if (!active || error_ || !clientRecord_) return;
  if (validationSent_) {
    // The link can also break between the verdict and the reward, which the victory screen would wait for without end.
    if (!(validating_ || awaitsReward_) || !IsTimeReached(SecondsWaited(), TIME_OUT)) return;
    Log::Error("[ValidateFlowBehaviour] Match validation timed out!, matchID: {}, time: {}", clientRecord_->matchid(),
               SecondsWaited());
    error_ = true;
    SendEvent(CONNECTION_LOST_EVENT);
  } else if (ServerConnection().Status() == ConnectionStatus::eConnected) {
    ValidateMatch();
  } else if (!std::exchange(connectionErrorFired_, true)) {
    SendEvent(DISCONNECTED_EVENT, {{Popup::TITLE_DATA_KEY, "connection_error_popup_title"},
                                   {Popup::MESSAGE_DATA_KEY, "connection_error_popup_message"}});
  }
}

void ValidateFlowBehaviour::ValidateMatch() {
  MainConnection& connection = ServerConnection();
  // Answers can come twice after a reconnect, so those of the last match may still be queued.
  for (const msgtypes::MsgType kind : {msgtypes::GachaReward, msgtypes::PlayReward}) {
    connection.Subscribe(
        kind, this, [](IncomingMessage) {}, /*ignoreQueue=*/true);
  }
  connection.UnsubscribeAll(this);
  connection.Subscribe<&ValidateFlowBehaviour::OnMatchValidated>(msgtypes::GameValidated, this, /*ignoreQueue=*/true);
  // A new connection sends the request again, so its time starts again.
  connection.ConnectionOpened.Subscribe(this, [this] { validationSendTime_ = Time().RealTime(); });

  dtos::validation::ValidateGame request;
  request.set_player(Services::Get<PlayerDataService>().PlayerID());
  *request.mutable_match() = *clientRecord_;
  *request.mutable_clientresult() = *clientResult_;
  connection.SendMsg(msgtypes::ValidateGame, std::move(request));
  validationSendTime_ = Time().RealTime();
  validating_ = validationSent_ = true;
  Log::Info("[ValidateFlowBehaviour] Match validation send, matchID: {}", clientRecord_->matchid());
}

void ValidateFlowBehaviour::OnMatchValidated(const dtos::validation::GameValidated& verdict) {
  if (!validating_) return;
  if (verdict.id() != clientRecord_->matchid()) {  // the late answer for a match whose validation timed out
    sawOtherMatch_ = true;
    return;
  }
  validating_ = false;
  if (verdict.clientandserverresultsequal()) {
    Log::Info("[ValidateFlowBehaviour] Match has been validated succesfully, matchID: {}, time: {}", verdict.id(),
              SecondsWaited());
  } else {
    Log::Error("[ValidateFlowBehaviour] Match validation failed (results differ)!, matchID: {}, time: {}", verdict.id(),
               SecondsWaited());
    if (verdict.result().winningfaction() != clientResult_->winningfaction()) {
      Log::Error("[ValidateFlowBehaviour] server's WinningFaction {} vs. client's WinningFaction: {}",
                 verdict.result().winningfaction(), clientResult_->winningfaction());
      return SendEvent(VALIDATION_ERROR_EVENT, {{SERVER_ERROR_PARAMETER, UnknownNetworkError::DefaultInstance}});
    }
  }
  if (verdict.haswon()) CollectRewards();
}

void ValidateFlowBehaviour::CollectRewards() {
  Log::Info("[ValidateFlowBehaviour] Match was won, waiting for play reward...");
  awaitsReward_ = true;
  const auto onGachaReward = [this](const dtos::inventory::GachaReward& reward) {
    dataChannel_->Set(GACHA_REWARD, std::make_shared<dtos::inventory::GachaReward>(reward));
  };
  const auto onPlayReward = [this](const dtos::inventory::PlayReward& reward) {
    awaitsReward_ = false;
    dataChannel_->Set(PLAY_REWARD, std::make_shared<dtos::inventory::PlayReward>(reward));
  };
  ServerConnection().Subscribe(msgtypes::GachaReward, this, onGachaReward, /*ignoreQueue=*/sawOtherMatch_);
  ServerConnection().Subscribe(msgtypes::PlayReward, this, onPlayReward, /*ignoreQueue=*/sawOtherMatch_);
}

double ValidateFlowBehaviour::SecondsWaited() const { return Time().RealTime() - validationSendTime_; }

void ValidateFlowBehaviour::Dispose() {
  dataChannel_->Unset(PLAY_REWARD);
  dataChannel_->Unset(GACHA_REWARD);
}

void ValidationErrorPopup::Describe(Fields& fields) { fields.Add("RestartGame", &ValidationErrorPopup::RestartGame); }

void ValidationErrorPopup::RestartGame() { LoadBootScene(); }

}  // namespace game
