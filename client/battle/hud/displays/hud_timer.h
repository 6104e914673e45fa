// The time that the local player has left.
//
//     HudTimer:
//       text: Time
//       countdownDuration: 30
//       countdownTextColor: "#FF0000"
//       countdownAudio: tick.yaml          # in each second of the countdown
//       onTick: [Time:ClipPlayer.PlayDefault]
#pragma once

#include "client/battle/view/interpolator_display.h"
#include "client/battle/view/state_interpolators.h"
#include "client/flow/screen_parts.h"
#include "engine/assets/wired_event.h"
#include "engine/math/color.h"

namespace game {

class AudioAsset;
class Label;

class HudTimer final : public InterpolatorDisplay<ObjectiveTimeInterpolator>, public IDataInteractor {
 public:
  void Describe(Fields& fields) override;

 private:
  void ShowDisplay(bool show) override;
  void SetDisplayValue(float value) override;
  Routine FindInterpolator() override;
  void InitializeInterpolator() override { interpolator_->Changed.Subscribe<&HudTimer::TimeChanged>(this); }
  void CleanInterpolator() override { interpolator_->Changed.UnsubscribeAll(this); }
  void TimeChanged(float time);

  Ref<Label> text_;
  Ref<AudioAsset> countdownAudio_;
  float countdownDuration_ = 30;
  Color countdownTextColor_{1, 0, 0, 1};
  WiredEvent<> onTick_;

  float previousTime_ = 0;
  bool hasCountdownStarted_ = false;
};

}  // namespace game
