/*
 * Turns a tap into a change of the view's selection. The screen point is projected onto the
 * ground, and the closest group of the player's own faction within reach is selected; otherwise
 * the selection is cleared.
 */
#include "client/battle/input/select_input_module.h"

#include <limits>

#include "client/battle/previews/aim_group_interpolator.h"
#include "client/battle/runner/game_facade.h"
#include "client/battle/view/game_view.h"

namespace game {

SelectInputModule::SelectInputModule(GameFacade& game, int32_t playerNumber)
    : game_(&game), playerNumber_(playerNumber) {}

void SelectInputModule::TapInput(PointerEventData& event) {
  // Claimed before the check, so that a tap after the end of the match goes no further either.
  event.Use();
  if (!IsMatchRunning(game_)) return;
  if (GameViewItem* item = GetSelectableViewItem(event.PressPosition)) {
    game_->View().SelectItem(item);
  } else {
    game_->View().DeselectItem();
  }
}

GameViewItem* SelectInputModule::GetSelectableViewItem(Vector2 screenPoint) const {
  const std::optional<Vector3> point = GetGroundPoint(screenPoint);
  if (!point) return nullptr;

  GameViewItem* nearest = nullptr;
  // Infinity also fails the limit at the end, so having no group gives null.
  float nearestDistance = std::numeric_limits<float>::infinity();
  for (const AimGroupInterpolator* group : game_->View().GetInterpolators<AimGroupInterpolator>()) {
    if (group->FactionID() != playerNumber_) continue;
    const float distance = group->GetDistance(*point);
    if (distance >= nearestDistance) continue;
    nearest = &group->ViewItem();
    nearestDistance = distance;
  }
  return nearestDistance <= MAXIMUM_SELECTION_DISTANCE ? nearest : nullptr;
}

}  // namespace game
