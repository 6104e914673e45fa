// Counts a number of seconds down to zero, in game time.
//
//     LocalizedTimeRemaining:
//       timeLocalizations: styles/time.yaml
//       label: Time                      # optional
//       onTimeSet: [Hint.SetText]        # with each new text
#pragma once

#include <optional>
#include <string>

#include "engine/assets/wired_event.h"
#include "engine/scene/scene_component.h"

namespace game {

class Label;
class TimeLocalizations;

class LocalizedTimeRemaining final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  /// Replaces a countdown that is running.
  void StartCountdown(int secondsRemaining);
  void SetTime(int seconds);
  std::string GetLocalizedTime(int seconds) const;

  WiredEvent<std::string> OnTimeSet;

 private:
  void OnCreated() override;
  Routine CountDown(int seconds);

  Ref<Label> label_;
  Ref<TimeLocalizations> timeLocalizations_;
  RoutineHandle countdown_;
  std::optional<int> shownSeconds_;
};

}  // namespace game
