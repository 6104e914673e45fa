#include "client/battle/effects/special_effect_timelines.h"

#include <algorithm>

#include "engine/assets/codecs.h"
#include "engine/core/clock.h"
#include "engine/math/scalars.h"
#include "engine/scene/scene_object.h"

namespace game {

namespace {

constexpr float LONGEST_UNSTALLED_FRAME = 0.075f;
constexpr float REARMING_DROP = 0.1f;

}  // namespace

void SpecialEffect::Describe(Fields& fields) {
  fields.Add("time", Time);
  fields.Add("invoke", Invoke);
}

void SpecialEffectsTimeline::Describe(Fields& fields) {
  fields.Add("playOnAwake", playOnAwake_);
  fields.Add("looping", looping_);
  fields.Add("loopDelay", loopDelay_);
  fields.Add("delayOnFrameStall", delayOnFrameStall_);
  fields.Add("timeline", timeline_);
  fields.Add("Play", &SpecialEffectsTimeline::Play);
  fields.Add("Pause", &SpecialEffectsTimeline::Pause);
  fields.Add("PlayOnce", &SpecialEffectsTimeline::PlayOnce);
  fields.Add("ResetTimeLine", &SpecialEffectsTimeline::ResetTimeLine);
}

void SpecialEffectsTimeline::ResetTimeLine() {
  currentStart_ = Time().RealTime();
  index_ = 0;
}

void SpecialEffectsTimeline::OnStart() {
  if (!currentStart_) ResetTimeLine();  // unless `PlayOnce` came first
}

void SpecialEffectsTimeline::PlayOnce() {
  ResetTimeLine();
  shouldPlay_ = true;
  looping_ = fired_ = false;
  FireDueEntries();
}

void SpecialEffectsTimeline::OnLateFrame() {
  if (!shouldPlay_ || timeline_.empty() || (fired_ && !looping_)) return;
  const float stall = Time().DeltaTime() - LONGEST_UNSTALLED_FRAME;
  if (delayOnFrameStall_ && stall > 0) *currentStart_ = std::min(*currentStart_ + stall, Time().RealTime());

  FireDueEntries();
  if (!IsTimeReached(Time().RealTime(), *currentStart_ + timeline_.back().Time + loopDelay_)) return;
  ResetTimeLine();
  fired_ = true;
}

void SpecialEffectsTimeline::FireDueEntries() {
  while (index_ < timeline_.size() && IsTimeReached(Time().RealTime(), *currentStart_ + timeline_[index_].Time)) {
    timeline_[index_++].Invoke.Raise();
  }
}

void SpecialEffectsProgressTimeline::Describe(Fields& fields) {
  fields.Add("timeline", timeline_);
  fields.Add("onReset", onReset_);
  fields.Add("ResetTimeLine", &SpecialEffectsProgressTimeline::ResetTimeLine);
}

void SpecialEffectsProgressTimeline::SetIsAttacking(bool isAttacking) {
  if (isAttacking == IsAttacking()) return;
  for (SceneObject* child : std::vector(Owner().Children())) child->SetActive(isAttacking);
  IProgressVisualizer::SetIsAttacking(isAttacking);
}

void SpecialEffectsProgressTimeline::SetProgress(float progress) {
  if (progress < Progress() - REARMING_DROP) {
    index_ = 0;
    isArmed_ = true;
    onReset_.Invoke.Raise();
  }
  IProgressVisualizer::SetProgress(progress);

  while (isArmed_ && index_ < timeline_.size() && Clamp01(progress) >= timeline_[index_].Time) {
    SpecialEffect& due = timeline_[index_];
    index_ = (index_ + 1) % timeline_.size();
    isArmed_ = index_ != 0;
    due.Invoke.Raise();
  }
}

}  // namespace game
