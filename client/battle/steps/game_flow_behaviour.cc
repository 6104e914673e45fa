#include "client/battle/steps/game_flow_behaviour.h"

#include <algorithm>

#include "base/log.h"
#include "client/battle/runner/match_recorder.h"
#include "client/battle/steps/battle_data_keys.h"
#include "client/battle/view/game_view.h"
#include "client/connection/network_manager_service.h"
#include "client/platform/analytics.h"
#include "engine/app/app.h"
#include "engine/app/engine_callback_service.h"
#include "engine/core/clock.h"
#include "engine/input/input.h"
#include "schemas/campaigns.pb.h"
#include "schemas/protocol/match_relay.pb.h"
#include "schemas/sieges.pb.h"

namespace game {
namespace {

ReportProperties GetLevelParameters(const GameFacade& game) { return {{"ZozizData UID", game.ZozizData().uid()}}; }

}  // namespace

bool GameFlowBehaviour::Pause() const {
  const auto isLiving = [](const Ref<Object>& requestor) { return static_cast<bool>(requestor); };
  return paused_ || !focus_ || std::ranges::any_of(pauseRequestors_, isLiving);
}

void GameFlowBehaviour::ReleasePauseRequest(Object* requestor) {
  const auto found = std::ranges::find(pauseRequestors_, requestor, &Ref<Object>::Get);
  if (found != pauseRequestors_.end()) pauseRequestors_.erase(found);
}

void GameFlowBehaviour::Initialize() {
  Services::Get<NetworkManagerService>().RequestConfigurationVersion(
      this, [this](const std::string& version) { configVersion_ = version; });
  EngineCallbackService& callbacks = Services::Get<EngineCallbackService>();
  callbacks.ApplicationPauseEvent.Subscribe(this, [this](bool paused) {
    paused_ = paused;
    CheckPause();
  });
  callbacks.ApplicationFocusEvent.Subscribe(this, [this](bool focus) {
    focus_ = focus;
    CheckPause();
  });
  focus_ = App::Current().HasFocus();  // it may have been lost while the battle was loading
  dataChannel_->Set(GAME_FLOW, this);
}

void GameFlowBehaviour::ReceiveInput(const std::string& inputEvent, const EventData&) {
  if (inputEvent != FORFEIT) return;
  if (const Ref<GameFacade> game = dataChannel_->Get(GAME)) game->HumanPlayer().RecordCommand(core::ForfeitCommand());
}

void GameFlowBehaviour::Update(bool active) {
  isActive_ = active;
  if (gameEndDetected_) return;
  if (!game_) return StartGame();
  if (game_->Controller().GameFinished()) return EndGame(*game_->Controller().GameResult());
  if (active && Input::Current().WasBackPressed()) SendEvent(PAUSE);
  if (IsAlive()) CheckPause();
}

void GameFlowBehaviour::StartGame() {
  game_ = dataChannel_->Get(GAME);
  if (!game_) return;
  game_->SetPaused(false);
  Analytics::StartLevel(game_->Zoziz().name(), GetLevelParameters(*game_));
  Log::Info("[GameFlowBehaviour] Game started - matchID: {}", game_->MatchID());
}

void GameFlowBehaviour::CheckPause() {
  if (gameEndDetected_ || !game_) return;
  game_->SetPaused(!isActive_ || Pause());
  Time().SetTimeScale(game_->Paused() ? 0 : 1);
  if (isActive_ && game_->Paused()) SendEvent(PAUSE);
}

void GameFlowBehaviour::EndGame(const core::MatchResult& result) {
  gameEndDetected_ = true;
  // A pause can begin while the last frame is being simulated, and nothing would end it.
  game_->SetPaused(false);
  Time().SetTimeScale(1);
  game_->View().DeselectItem(true);  // the ranges of siege engines would stay behind the result

  const auto record = std::make_shared<dtos::validation::MatchRecord>(game_->Recorder().StopRecording(configVersion_));
  const bool hasWon = result.winningfaction() == record->localfaction();
  const auto duration = static_cast<double>(result.frame() * game_->Controller().FrameDuration());
  Analytics::EndLevel(game_->Zoziz().name(), duration, hasWon, GetLevelParameters(*game_));

  const bool hasOpponent = record->players_size() > 1;
  const Ref<NetworkConnection> relay = dataChannel_->Get(PVP_CONNECTION);
  if (relay && hasOpponent) relay->SendMsg(msgtypes::MultiplayerMatchEnd, dtos::multiplayer::MatchEnd());

  const auto send = [&](const char* eventName, GameResultType type) {
    SendEvent(eventName, {{RECORD_EVENT_DATA, record},
                          {RESULT_EVENT_DATA, std::make_shared<core::MatchResult>(result)},
                          {RESULT_TYPE_EVENT_DATA, type}});
  };
  if (hasOpponent && result.winningfaction() == -1) return send(GAME_ENDED_DRAW, GameResultType::Draw);
  hasWon ? send(GAME_ENDED_WIN, GameResultType::Victory) : send(GAME_ENDED_LOSE, GameResultType::Defeat);
}

void GameFlowBehaviour::Dispose() {
  Time().SetTimeScale(1);
  dataChannel_->Unset(GAME_FLOW);
}

}  // namespace game
