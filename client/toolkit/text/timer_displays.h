// Two displays of a date and time. Both have these fields, of which only the first is needed:
//
//     CountdownTimer:
//       timerValueDisplay: Time            # a DynamicLocalize; it gets the term, and {D}, {H}, {M} and {S}
//       timerRunningDisplay: Running       # active while time remains
//       timerExpiredDisplay: Ready         # active afterwards
//       timerDone: [Forge.Refresh]         # only the countdown has this
//
//     TimestampDisplay: {timerValueDisplay: Age}
#pragma once

#include <optional>
#include <string>

#include "base/utc_time.h"
#include "client/toolkit/object_display.h"
#include "client/toolkit/text/time_localizations.h"

namespace game {

class DynamicLocalize;

class BaseTimerDisplay : public BaseObjectDisplay<UtcTime> {
 public:
  void Describe(Fields& fields) override;
  /// Activates it, unless it is empty, and deactivates whichever of its two displays is another object.
  void SetActiveDisplay(const Ref<SceneObject>& display);

 protected:
  /// Localises only if the term or the whole seconds have changed.
  void ShowSpan(const TimeTerms& terms, TimeSpan span);

  Ref<SceneObject> timerRunningDisplay_;
  Ref<SceneObject> timerExpiredDisplay_;

 private:
  Ref<DynamicLocalize> timerValueDisplay_;
  std::optional<std::chrono::seconds> shownSeconds_;
};

/// Shows the time that is left until its datum.
class CountdownTimer final : public BaseTimerDisplay {
 public:
  void Describe(Fields& fields) override;

  UtcTime EndTime() const { return data_; }
  void SetEndTime(UtcTime endTime) { SetData(endTime); }
  /// Negative after the end.
  TimeSpan TimeRemaining() const;
  bool Expired() const { return TimeRemaining() <= TimeSpan::zero(); }

  void DisplayTimeRemaining();
  static const std::string& GetTranslationTerm(TimeSpan remaining);

  /// Once, when it runs out. Not for an end that had passed before it was ever shown running.
  WiredEvent<> TimerDone;

 private:
  void OnDataChanged() override { DisplayTimeRemaining(); }
  void OnFrame() override { DisplayTimeRemaining(); }

  bool isDone_ = true;
};

/// Shows how long ago its datum was. The older that is, the more rarely it is refreshed.
class TimestampDisplay final : public BaseTimerDisplay {
 public:
  TimeSpan TimeSince() const;

 private:
  void OnDataChanged() override;
  void OnFrame() override;

  std::optional<double> nextRefresh_;  // in real time; none until it has a datum
};

}  // namespace game
