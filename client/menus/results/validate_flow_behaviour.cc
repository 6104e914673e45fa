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

void ValidateFlowBehaviour::Initialize() { request_.Answered.Subscribe<&ValidateFlowBehaviour::OnAnswered>(this); }

void ValidateFlowBehaviour::ReceiveInput(const std::string&, const EventData& eventData) {
  const auto record = eventData->Get(GameFlowBehaviour::RECORD_EVENT_DATA);
  const auto result = eventData->Get(GameFlowBehaviour::RESULT_EVENT_DATA);
  if (!record || !result) {
    throw std::invalid_argument(
        "[ValidateFlowBehaviour] Both a MatchRecord and MatchResult have to be proved to be able to validate");
  }
  if (request_.IsUnanswered()) throw std::logic_error("[ValidateFlowBehaviour] Already validating");
  clientRecord_ = record;
  clientResult_ = result;
}

void ValidateFlowBehaviour::Update(bool active) {
  if (!active || hasGivenUp_ || !clientRecord_) return;
  if (isSent_) {
    if (!request_.IsUnanswered() || !IsTimeReached(SecondsWaited(), TIME_OUT)) return;
    Log::Error("[ValidateFlowBehaviour] Match validation timed out!, matchID: {}, time: {}", clientRecord_->matchid(),
               SecondsWaited());
    GiveUp();
  } else if (ServerConnection().Status() == ConnectionStatus::eConnected) {
    ValidateMatch();
  } else if (!std::exchange(connectionErrorFired_, true)) {
    SendEvent(DISCONNECTED_EVENT, {{Popup::TITLE_DATA_KEY, "connection_error_popup_title"},
                                   {Popup::MESSAGE_DATA_KEY, "connection_error_popup_message"}});
  }
}

void ValidateFlowBehaviour::GiveUp() {
  hasGivenUp_ = true;
  SendEvent(CONNECTION_LOST_EVENT);
}

void ValidateFlowBehaviour::ValidateMatch() {
  dtos::validation::ValidateGame game;
  game.set_player(Services::Get<PlayerDataService>().PlayerID());
  *game.mutable_match() = *clientRecord_;
  *game.mutable_clientresult() = *clientResult_;
  request_.Ask(msgtypes::ValidateGame, std::move(game),
               {msgtypes::GameValidated, msgtypes::GachaReward, msgtypes::PlayReward});
  isSent_ = true;
  validationSendTime_ = Time().RealTime();
  // A new connection sends the request again, so its time starts again.
  ServerConnection().ConnectionOpened.Subscribe(this, [this] { validationSendTime_ = Time().RealTime(); });
  Log::Info("[ValidateFlowBehaviour] Match validation send, matchID: {}", clientRecord_->matchid());
}

void ValidateFlowBehaviour::OnAnswered() {
  const auto* verdict = request_.Answer<dtos::validation::GameValidated>();
  const auto* playReward = request_.Answer<dtos::inventory::PlayReward>();
  if (!verdict || (verdict->haswon() && !playReward)) {
    Log::Error("[ValidateFlowBehaviour] The server gave no answer, matchID: {}", clientRecord_->matchid());
    return GiveUp();
  }
  if (verdict->clientandserverresultsequal()) {
    Log::Info("[ValidateFlowBehaviour] Match has been validated succesfully, matchID: {}, time: {}", verdict->id(),
              SecondsWaited());
  } else {
    Log::Error("[ValidateFlowBehaviour] Match validation failed (results differ)!, matchID: {}, time: {}",
               verdict->id(), SecondsWaited());
    if (verdict->result().winningfaction() != clientResult_->winningfaction()) {
      Log::Error("[ValidateFlowBehaviour] server's WinningFaction {} vs. client's WinningFaction: {}",
                 verdict->result().winningfaction(), clientResult_->winningfaction());
      return SendEvent(VALIDATION_ERROR_EVENT, {{SERVER_ERROR_PARAMETER, UnknownNetworkError::DefaultInstance}});
    }
  }
  if (!verdict->haswon()) return;
  if (const auto* gachaReward = request_.Answer<dtos::inventory::GachaReward>()) {
    dataChannel_->Set(GACHA_REWARD, std::make_shared<dtos::inventory::GachaReward>(*gachaReward));
  }
  dataChannel_->Set(PLAY_REWARD, std::make_shared<dtos::inventory::PlayReward>(*playReward));
}

double ValidateFlowBehaviour::SecondsWaited() const { return Time().RealTime() - validationSendTime_; }

void ValidateFlowBehaviour::Dispose() {
  dataChannel_->Unset(PLAY_REWARD);
  dataChannel_->Unset(GACHA_REWARD);
}

void ValidationErrorPopup::Describe(Fields& fields) { fields.Add("RestartGame", &ValidationErrorPopup::RestartGame); }

void ValidationErrorPopup::RestartGame() { LoadBootScene(); }

}  // namespace game
