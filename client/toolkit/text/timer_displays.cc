/*
 * Both displays compare their datum with the UTC clock and pass the span to ShowSpan, which
 * updates the variables and the term of the value display. The countdown does so on every frame
 * and raises an event when it runs out. The timestamp sets itself a time for its next refresh
 * instead.
 */
#include "client/toolkit/text/timer_displays.h"

#include "client/toolkit/text/dynamic_localize.h"
#include "engine/assets/codecs.h"
#include "engine/core/chance.h"
#include "engine/core/clock.h"
#include "engine/scene/scene_object.h"

namespace game {
namespace {

const TimeTerms REMAINING_TIME_TERMS;
// Minutes use one term for both cases, and so do seconds, so a remainder below them doesn't change
// the term.
const TimeTerms ELAPSED_TIME_TERMS = {
    .Days = {"time_days_ago"},
    .DaysExact = {"time_days_exact_ago"},
    .Hours = {"time_hours_ago"},
    .HoursExact = {"time_hours_exact_ago"},
    .Minutes = {"time_minutes_exact_ago"},
    .MinutesExact = {"time_minutes_exact_ago"},
    .Seconds = {"time_just_now"},
    .SecondsExact = {"time_just_now"},
};

}  // namespace

void BaseTimerDisplay::Describe(Fields& fields) {
  BaseObjectDisplay::Describe(fields);
  fields.Add("timerRunningDisplay", timerRunningDisplay_);
  fields.Add("timerExpiredDisplay", timerExpiredDisplay_);
  fields.Add("timerValueDisplay", timerValueDisplay_);
}

void BaseTimerDisplay::SetActiveDisplay(const Ref<SceneObject>& display) {
  for (const Ref<SceneObject>& own : {timerRunningDisplay_, timerExpiredDisplay_}) {
    if (own && own != display) own->SetActive(false);
  }
  if (display) display->SetActive(true);
}

void BaseTimerDisplay::ShowSpan(const TimeTerms& terms, TimeSpan span) {
  const auto seconds = std::chrono::floor<std::chrono::seconds>(std::max(span, TimeSpan::zero()));
  if (std::exchange(shownSeconds_, seconds) != seconds) {
    const TimeParts parts = SplitTime(span);
    // The milliseconds are left out, because this block runs only when the whole seconds change
    // and would leave them stale.
    for (size_t i = 0; i + 1 < parts.size(); ++i) timerValueDisplay_->SetVariable({TIME_KEYS[i], parts[i]}, false);
  }
  timerValueDisplay_->SetTerm(terms.Choose(span));
}

void CountdownTimer::Describe(Fields& fields) {
  BaseTimerDisplay::Describe(fields);
  fields.Add("timerDone", TimerDone);
}

// Rounding up keeps a last fraction of a millisecond as 1 ms, so Expired doesn't turn true before
// the end is reached.
TimeSpan CountdownTimer::TimeRemaining() const { return std::chrono::ceil<TimeSpan>(data_ - Time().UtcNow()); }

void CountdownTimer::DisplayTimeRemaining() {
  const bool isExpired = Expired();
  SetActiveDisplay(isExpired ? timerExpiredDisplay_ : timerRunningDisplay_);
  ShowSpan(REMAINING_TIME_TERMS, TimeRemaining());

  // The flag is stored first, because a listener may set the next end time.
  const bool wasDone = std::exchange(isDone_, isExpired);
  // `isDone_` starts as true, so an end that is already past raises nothing. A pass with time left
  // sets it to false, and the first expired pass after that gets here.
  if (isExpired && !wasDone) TimerDone.Raise();
}

const std::string& CountdownTimer::GetTranslationTerm(TimeSpan remaining) {
  return REMAINING_TIME_TERMS.Choose(remaining);
}

// A time in the future gives a negative span, which ShowSpan treats as 0.
TimeSpan TimestampDisplay::TimeSince() const { return std::chrono::floor<TimeSpan>(Time().UtcNow() - data_); }

void TimestampDisplay::OnDataChanged() {
  const TimeSpan age = TimeSince();
  ShowSpan(ELAPSED_TIME_TERMS, age);
  // The random part spreads the refreshes of a long list over many frames.
  const double window = age < std::chrono::hours(1) ? 30 : 1800;
  nextRefresh_ = Time().RealTime() + window + static_cast<double>(Random().Index(60));
}

void TimestampDisplay::OnFrame() {
  if (nextRefresh_ && Time().RealTime() >= *nextRefresh_) Redraw();
}

}  // namespace game
