#include "client/battle/unused/match_helpers.h"

#include "client/battle/runner/game_facade.h"
#include "client/battle/steps/game_flow_behaviour.h"
#include "client/battle/view/game_view.h"
#include "client/toolkit/buttons/button_facade.h"
#include "engine/assets/codecs.h"

namespace game {

void ActiveInZoziz::Describe(Fields& fields) {
  BaseActiveInZoziz::Describe(fields);
  fields.Add("onActive", Active);
  fields.Add("onInactive", Inactive);
}

void GamePauser::OnDisabled() {
  if (flow_) flow_->ReleasePauseRequest(this);
  flow_ = nullptr;
}

void GamePauser::RequestPause() {
  if (flow_) return;
  flow_ = FindData(GAME_FLOW);
  if (flow_) flow_->RequestPause(this);
}

void PauseGameButton::OnCreated() { GetComponent<ButtonFacade>()->OnClick.Subscribe<&PauseGameButton::OnClick>(this); }

void PauseGameButton::OnClick() {
  const Ref<GameFacade> game = FindData(GAME);
  if (game && !game->Controller().GameFinished()) SendEvent(PAUSE_GAME_EVENT);
}

void SelectBlocker::Register(GameView& view) { view.RegisterSelectBlocker(this); }

void SelectBlocker::Unregister(GameView& view) { view.UnregisterSelectBlocker(this); }

}  // namespace game
