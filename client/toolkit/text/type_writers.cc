/*
 * Reveals a label's text by raising its limit of visible characters, and leaves the text itself
 * alone. The first class runs a routine that turns elapsed time into characters, while the second
 * maps a progress from 0 to 1 onto the count. The routine stops when its component is disabled,
 * but the label keeps the limit, so OnEnabled can start a new one that goes on from there.
 */
#include "client/toolkit/text/type_writers.h"

#include <algorithm>

#include "engine/assets/codecs.h"
#include "engine/core/clock.h"
#include "engine/math/scalars.h"
#include "engine/text/label.h"

namespace game {

void RichTextTypeWriter::Describe(Fields& fields) {
  PlayableBehaviour::Describe(fields);
  fields.Add("characterInterval", characterInterval_);
  fields.Add("useUnscaledTime", useUnscaledTime_);
  fields.Add("target", target_);
}

Label& RichTextTypeWriter::Target() {
  if (!target_) target_ = GetComponent<Label>();
  return *target_;
}

void RichTextTypeWriter::SetTarget(Label* target) { target_ = target; }

void RichTextTypeWriter::Rewind() {
  Target().SetMaxVisibleCharacters(0);
  timeSinceLastCharacter_ = characterInterval_;  // so that the first character comes at once
  wasSkipped_ = false;
  // A finished routine has ended and must be started again. One that is still running notices the
  // lowered limit by itself.
  if (std::exchange(hasFinished_, false) && IsUnderWay()) OnPlay();
}

void RichTextTypeWriter::SkipToEnd() {
  Target().SetMaxVisibleCharacters(Label::ALL_CHARACTERS);
  timeSinceLastCharacter_ = 0;
  wasSkipped_ = true;
  // If it got there by itself, it has raised `Finished` already.
  if (hasFinished_) return Stop();
  PlayableBehaviour::SkipToEnd();
}

void RichTextTypeWriter::OnCreated() {
  // A skip that came before creation has to last, and Rewind would hide the text again.
  if (!wasSkipped_) Rewind();
}

void RichTextTypeWriter::OnEnabled() {
  if (IsUnderWay() && !hasFinished_) OnPlay();
  PlayableBehaviour::OnEnabled();
}

void RichTextTypeWriter::OnPlay() {
  hasFinished_ = false;
  writingRoutine_.Stop();
  if (IsActiveAndEnabled()) writingRoutine_ = Start(Write());
}

void RichTextTypeWriter::OnStop() {
  hasFinished_ = false;
  writingRoutine_.Stop();
}

Routine RichTextTypeWriter::Write() {
  while (!IsAllShown()) {
    RevealDueCharacters();
    co_await NextFrame();
    timeSinceLastCharacter_ += useUnscaledTime_ ? Time().UnscaledDeltaTime() : Time().DeltaTime();
  }
  // Also those of a longer text, should the language change.
  Target().SetMaxVisibleCharacters(Label::ALL_CHARACTERS);
  // Set before the event, because a listener may rewind or stop the writer, and a later assignment
  // would overwrite what that did.
  hasFinished_ = true;
  Finished().Raise();
}

void RichTextTypeWriter::RevealDueCharacters() {
  const size_t shown = Target().MaxVisibleCharacters();
  // Write calls this only while characters are hidden. Otherwise the unsigned subtraction could
  // wrap around.
  const auto hidden = static_cast<float>(Target().CharacterCount() - shown);
  const float due = characterInterval_ > 0 ? std::floor(timeSinceLastCharacter_ / characterInterval_) : hidden;
  const float count = std::clamp(due, 0.0f, hidden);
  // The unused time is carried over: at an interval of 0.05, 0.12 seconds reveal two characters
  // and leave 0.02. This keeps the pace independent of the frame rate.
  timeSinceLastCharacter_ -= count * characterInterval_;
  Target().SetMaxVisibleCharacters(shown + static_cast<size_t>(count));
}

bool RichTextTypeWriter::IsAllShown() { return Target().MaxVisibleCharacters() >= Target().CharacterCount(); }

void AnimatedRichTextTypeWriter::Describe(Fields& fields) {
  fields.Add("progress", progress_);
  fields.Add("target", target_);
  fields.Add("SetProgress", &AnimatedRichTextTypeWriter::SetProgress);
}

void AnimatedRichTextTypeWriter::SetProgress(float progress) {
  progress_ = progress;
  if (!target_) target_ = GetComponentInChildren<Label>(Inactive::Include);
  const int count = RoundToInt(static_cast<float>(target_->CharacterCount()) * Clamp01(progress));
  // At 1 the limit is lifted instead of set to the count, so a longer text set later is shown
  // whole too.
  target_->SetMaxVisibleCharacters(progress >= 1 ? Label::ALL_CHARACTERS : static_cast<size_t>(count));
}

}  // namespace game
