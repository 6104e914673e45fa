/*
 * Shows a countdown while the human player has no units in the scene and the local objective is
 * within `SECONDS_SHOWN` of its end, and hides it otherwise.
 */
#include "client/battle/hud/displays/empty_field_warning.h"

#include <cmath>

#include "client/battle/runner/game_facade.h"
#include "client/battle/view/game_view.h"
#include "client/battle/view/state_interpolators.h"
#include "client/toolkit/text/dynamic_localize.h"
#include "engine/assets/codecs.h"
#include "engine/scene/scene_object.h"

namespace game {

void EmptyFieldWarning::Describe(Fields& fields) { fields.Add("warning", warning_); }

void EmptyFieldWarning::OnFrame() {
  const bool isEmpty = game_ && !game_->HumanPlayer().HasUnitsInScene;
  if (isEmpty && !objective_) {
    const auto found = game_->View().GetInterpolators<ObjectiveInactivityInterpolator>(
        &ObjectiveInactivityInterpolator::LocalObjective);
    if (!found.empty()) objective_ = found.front();
  }
  // Rounds up, so 17.2 seconds read 18 and 0.3 still reads 1. Units in the scene or a missing
  // objective give 0, which hides the warning.
  const int seconds = isEmpty && objective_ ? static_cast<int>(std::ceil(objective_->SecondsLeft())) : 0;
  const bool isShown = seconds > 0 && seconds <= SECONDS_SHOWN;
  if (isShown) warning_->SetVariable("SECONDS", seconds);
  warning_->Owner().SetActive(isShown);
}

}  // namespace game
