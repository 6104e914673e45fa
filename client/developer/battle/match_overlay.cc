#include "client/developer/battle/match_overlay.h"

#include "client/battle/runner/game_facade.h"
#include "engine/graphics/camera_events.h"

namespace game {

void MatchOverlay::OnEnabled() { CameraEvents::PostRender().Subscribe<&MatchOverlay::Draw>(this); }

void MatchOverlay::OnDisabled() {
  CameraEvents::PostRender().Unsubscribe<&MatchOverlay::Draw>(this);
  Clear();
}

void MatchOverlay::OnLateFrame() {
  Clear();
  const Ref<GameFacade> game = FindData(GAME);
  if (game) game->Controller().ExecuteOnModel([this](GameModel& model) { ReadMatch(model); });
}

}  // namespace game
