/*
 * Ties a selection block in the battle's view to the time a component is enabled. The base finds
 * the view through the data channel and remembers it, and the subclass decides which block is set
 * and lifted.
 */
#include "client/battle/hud/selection_blockers.h"

#include <utility>

#include "client/battle/runner/game_facade.h"
#include "client/battle/view/game_view.h"

namespace game {

void BaseSelectionBlocker::RegisterDataChannel(std::shared_ptr<DataChannel> dataChannel) {
  // Lifts the block from the old channel's view before the channel is replaced.
  OnDisabled();
  dataChannel_ = std::move(dataChannel);
  // A screen gets its channels after it was enabled.
  if (IsActiveAndEnabled()) OnEnabled();
}

void BaseSelectionBlocker::OnEnabled() {
  const Ref<GameFacade> match = FindData(GAME);
  if (!match) return;
  blockedView_ = &match->View();
  Register(*blockedView_);
}

void BaseSelectionBlocker::OnDisabled() {
  // Clearing the reference first makes a repeated call do nothing.
  if (const Ref<GameView> view = std::exchange(blockedView_, nullptr)) Unregister(*view);
}

void DeselectBlocker::Register(GameView& view) { view.RegisterDeselectBlocker(this); }

void DeselectBlocker::Unregister(GameView& view) { view.UnregisterDeselectBlocker(this); }

}  // namespace game
