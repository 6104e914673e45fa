/*
 * Runs a countdown as a routine that checks the time each frame but updates the text only when the
 * whole second changes. Each update goes through `SetTime`, which remembers the number, fills the
 * optional label and raises the event. The remembered number also lets the text be rebuilt when
 * the translations change.
 */
#include "client/toolkit/unused/localized_time_remaining.h"

#include "client/toolkit/text/time_localizations.h"
#include "engine/app/app.h"
#include "engine/assets/codecs.h"
#include "engine/core/timer.h"
#include "engine/text/label.h"

namespace game {

void LocalizedTimeRemaining::Describe(Fields& fields) {
  fields.Add("label", label_);
  fields.Add("timeLocalizations", timeLocalizations_);
  fields.Add("onTimeSet", OnTimeSet);
  fields.Add("StartCountdown", &LocalizedTimeRemaining::StartCountdown);
}

void LocalizedTimeRemaining::StartCountdown(int secondsRemaining) {
  // Two routines running together would overwrite each other's text.
  countdown_.Stop();
  countdown_ = Start(CountDown(secondsRemaining));
}

void LocalizedTimeRemaining::SetTime(int seconds) {
  shownSeconds_ = seconds;
  const std::string text = GetLocalizedTime(seconds);
  if (label_) label_->SetText(text);
  OnTimeSet.Raise(text);
}

std::string LocalizedTimeRemaining::GetLocalizedTime(int seconds) const {
  return timeLocalizations_->GetTranslation(std::chrono::seconds(seconds));
}

void LocalizedTimeRemaining::OnCreated() {
  App::Current().TranslationsChanged.Subscribe(this, [this] {
    // Nothing is rebuilt before a first time was set. Otherwise the event is raised again with the
    // new text.
    if (shownSeconds_) SetTime(*shownSeconds_);
  });
}

Routine LocalizedTimeRemaining::CountDown(int seconds) {
  // Forgetting the old number makes the first pass differ from it, so the starting time is
  // announced even if it was already shown.
  shownSeconds_.reset();
  const Timer timer(seconds);
  while (!timer.Expired()) {
    // The elapsed time is cut to whole seconds: 3.7 seconds into a countdown of 10, 7 is shown.
    const int left = seconds - static_cast<int>(timer.ElapsedTime());
    if (left != shownSeconds_) SetTime(left);
    co_await NextFrame();
  }
  SetTime(0);
}

}  // namespace game
