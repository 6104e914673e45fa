/*
 * Counts down the seconds that the local objective has left, from the moment its
 * `PercentageCompleted` reaches a half until the danger passes or the game finishes. In each frame
 * `GetDanger` returns the objective or null, which decides whether the warning is active.
 */
#include "client/battle/hud/displays/hud_empty_field_warning.h"

#include <cmath>
#include <utility>

#include "client/battle/runner/game_controller.h"
#include "client/battle/runner/game_facade.h"
#include "client/battle/view/game_view.h"
#include "client/battle/view/state_interpolators.h"
#include "client/toolkit/text/number_text.h"
#include "engine/assets/codecs.h"
#include "engine/audio/audio_manager.h"
#include "engine/scene/scene_object.h"
#include "engine/text/label.h"

namespace game {

void HudEmptyFieldWarning::Describe(Fields& fields) {
  fields.Add("warning", warning_);
  fields.Add("seconds", seconds_);
  fields.Add("callForCard", callForCard_);
  fields.Add("countdownAudio", countdownAudio_);
  fields.Add("onTick", onTick_);
}

void HudEmptyFieldWarning::OnCreated() { warning_->SetActive(false); }

void HudEmptyFieldWarning::OnFrame() {
  const ObjectiveInactivity* danger = GetDanger();
  warning_->SetActive(danger != nullptr);
  if (!danger) return;
  callForCard_->SetActive(!game_->HumanPlayer().DeployableUnits.empty());
  // With a threshold of 20 and 12.4 seconds of inactivity, 7.6 are left and 8 is shown.
  ShowSeconds(static_cast<int>(std::ceil(static_cast<float>(danger->ThresholdTime() - danger->InactivityTime()))));
}

const ObjectiveInactivity* HudEmptyFieldWarning::GetDanger() {
  if (!game_ || game_->Controller().GameFinished()) return nullptr;
  if (!objective_) {
    const auto found = game_->View().GetInterpolators<ObjectiveInactivityInterpolator>(
        &ObjectiveInactivityInterpolator::LocalObjective);
    if (found.empty()) return nullptr;
    objective_ = found.front();
  }
  // The interpolator is looked up once and kept, but its objective is read anew each time and may
  // be null.
  const ObjectiveInactivity* objective = objective_->Objective();
  return objective && objective->PercentageCompleted() >= Fixed::Half ? objective : nullptr;
}

void HudEmptyFieldWarning::ShowSeconds(int seconds) {
  // Lets the sound and `onTick_` come once for each new number instead of in every frame.
  if (std::exchange(shownSeconds_, seconds) == seconds) return;
  ShowNumber(*seconds_, seconds);
  if (countdownAudio_) AudioManager::Play(countdownAudio_);
  onTick_.Raise();
}

}  // namespace game
