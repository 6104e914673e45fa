#include "client/menus/results/validate_flow_behaviour.h"

#include <stdexcept>

#include "base/log.h"
#include "client/battle/runner/game_facade.h"
#include "client/battle/steps/game_flow_behaviour.h"
#include "client/connection/network_manager_service.h"
#include "client/menus/boot/scenes.h"
#include "client/menus/results/unconfirmed_win.h"
#include "client/player/account/main_connection_flow_behavior.h"
#include "client/player/data/player_data_service.h"
#include "client/toolkit/popups/popup.h"
#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/core/clock.h"

namespace game {

bool WasChangedByDeveloper(const DataChannel& layer) {
  const Ref<GameFacade> game = layer.Get(GAME);
  return game && game->WasChanged();
}

void ValidateFlowBehaviour::Initialize() { request_.Answered.Subscribe<&ValidateFlowBehaviour::OnAnswered>(this); }

void ValidateFlowBehaviour::ReceiveInput(const std::string&, const EventData& eventData) {
  const auto record = eventData->Get(GameFlowBehaviour::RECORD_EVENT_DATA);
  const auto result = eventData->Get(GameFlowBehaviour::RESULT_EVENT_DATA);
  if (!record || !result) {
    throw std::invalid_argument(
        "[ValidateFlowBehaviour] Both a MatchRecord and MatchResult have to be proved to be able to validate");
  }
  if (request_.IsUnanswered()) throw std::logic_error("[ValidateFlowBehaviour] Already validating");
  if (WasChangedByDeveloper(*dataChannel_)) {
    dataChannel_->Set(PLAY_REWARD, std::make_shared<dtos::inventory::PlayReward>());
    return;
  }
  submission_.set_player(Services::Get<PlayerDataService>().PlayerID());
  *submission_.mutable_match() = *record;
  *submission_.mutable_clientresult() = *result;
  hasMatch_ = true;
  if (result->winningfaction() == record->localfaction()) Services::Get<UnconfirmedWin>().Keep(submission_);
}

void ValidateFlowBehaviour::Update(bool active) {
  if (!active || hasGivenUp_ || !hasMatch_) return;
  if (isSent_) {
    if (!request_.IsUnanswered() || !IsTimeReached(SecondsWaited(), TIME_OUT)) return;
    Log::Error("[ValidateFlowBehaviour] Match validation timed out!, matchID: {}, time: {}",
               submission_.match().matchid(), SecondsWaited());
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
  request_.Ask(msgtypes::ValidateGame, submission_,
               {msgtypes::GameValidated, msgtypes::GachaReward, msgtypes::PlayReward});
  isSent_ = true;
  validationSendTime_ = Time().RealTime();
  // A new connection sends the request again, so its time starts again.
  ServerConnection().ConnectionOpened.Subscribe(this, [this] { validationSendTime_ = Time().RealTime(); });
  // Nothing arrives while the phone sleeps, so the answer may come in the first frames after that.
  App::Current().PauseChanged.Subscribe(this, [this](bool) { validationSendTime_ = Time().RealTime(); });
  Log::Info("[ValidateFlowBehaviour] Match validation send, matchID: {}", submission_.match().matchid());
}

void ValidateFlowBehaviour::OnAnswered() {
  Services::Get<UnconfirmedWin>().Forget();
  const auto* verdict = request_.Answer<dtos::validation::GameValidated>();
  const auto* playReward = request_.Answer<dtos::inventory::PlayReward>();
  if (!verdict || (verdict->haswon() && !playReward)) {
    Log::Error("[ValidateFlowBehaviour] The server gave no answer, matchID: {}", submission_.match().matchid());
    return GiveUp();
  }
  if (verdict->clientandserverresultsequal()) {
    Log::Info("[ValidateFlowBehaviour] Match has been validated succesfully, matchID: {}, time: {}", verdict->id(),
              SecondsWaited());
  } else {
    Log::Error("[ValidateFlowBehaviour] Match validation failed (results differ)!, matchID: {}, time: {}",
               verdict->id(), SecondsWaited());
    if (verdict->result().winningfaction() != submission_.clientresult().winningfaction()) {
      Log::Error("[ValidateFlowBehaviour] server's WinningFaction {} vs. client's WinningFaction: {}",
                 verdict->result().winningfaction(), submission_.clientresult().winningfaction());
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
