#include "client/battle/hud/displays/hud_timer.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "client/battle/runner/game_facade.h"
#include "client/battle/view/game_view.h"
#include "engine/assets/codecs.h"
#include "engine/audio/audio_manager.h"
#include "engine/text/label.h"

namespace game {

void HudTimer::Describe(Fields& fields) {
  InterpolatorDisplay::Describe(fields);
  fields.Add("text", text_);
  fields.Add("countdownAudio", countdownAudio_);
  fields.Add("countdownDuration", countdownDuration_);
  fields.Add("countdownTextColor", countdownTextColor_);
  fields.Add("onTick", onTick_);
}

void HudTimer::ShowDisplay(bool show) {
  SetDisplayValue(show ? static_cast<float>(interpolator_->GetTargetTime()) : 0);
}

void HudTimer::SetDisplayValue(float value) {
  const int seconds = std::max(static_cast<int>(value), 0);
  text_->SetText(fmt::format("{0}:{1:02}", seconds / 60 % 60, seconds % 60));
}

Routine HudTimer::FindInterpolator() {
  game_ = FindData(GAME);
  if (!game_) co_return;
  const auto found =
      game_->View().GetInterpolators<ObjectiveTimeInterpolator>(&ObjectiveTimeInterpolator::LocalObjective);
  if (!found.empty()) interpolator_ = found.front();
}

void HudTimer::TimeChanged(float time) {
  SetDisplayValue(time);
  if (hasCountdownStarted_) {
    if (time >= 0 && std::ceil(time) != std::ceil(previousTime_)) {
      if (countdownAudio_) AudioManager::Play(countdownAudio_);
      onTick_.Raise();
    }
  } else if (time <= countdownDuration_) {
    text_->SetColor(countdownTextColor_);
    hasCountdownStarted_ = true;
  }
  previousTime_ = time;
}

}  // namespace game
