#include "client/battle/unused/match_helpers.h"

#include <utility>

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

void GamePauser::RegisterDataChannel(std::shared_ptr<DataChannel> dataChannel) {
  // A screen is enabled before it gets its channel.
  SetPausing(false);
  dataChannel_ = std::move(dataChannel);
  SetPausing(IsActiveAndEnabled());
}

void GamePauser::SetPausing(bool isPausing) {
  const Ref<GameFlowBehaviour> flow = FindData(GAME_FLOW);
  if (flow) isPausing ? flow->RequestPause(this) : flow->ReleasePauseRequest(this);
}

void PauseGameButton::OnCreated() { GetComponent<ButtonFacade>()->OnClick.Subscribe<&PauseGameButton::OnClick>(this); }

void PauseGameButton::OnClick() {
  const Ref<GameFacade> game = FindData(GAME);
  if (game && !game->Controller().GameFinished()) SendEvent(PAUSE_GAME_EVENT);
}

void SelectBlocker::Register(GameView& view) { view.RegisterSelectBlocker(this); }

void SelectBlocker::Unregister(GameView& view) { view.UnregisterSelectBlocker(this); }

}  // namespace game
