/*
 * Polls the data channel once per frame for the match, keeps it, and then calls the subclass's
 * hook.
 */
#include "client/battle/hud/hud_component.h"

#include "client/battle/runner/game_facade.h"

namespace game {

void HudComponent::OnEnabled() {
  // The running check keeps a second enable from starting a parallel search.
  if (!hasFoundMatch_ && !search_.IsRunning()) search_ = Start(FindMatch());
}

Routine HudComponent::FindMatch() {
  while (!FindData(GAME)) co_await NextFrame();
  game_ = dataChannel_->Get(GAME);
  hasFoundMatch_ = true;
  OnMatchFound();
}

}  // namespace game
