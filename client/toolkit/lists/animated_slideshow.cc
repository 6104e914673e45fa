/*
 * Steers an Animator through a clip whose pause events are the stops of a story. Each stop goes
 * through HoldAt, whether the clip ran into it or a button jumped there: it freezes the animator
 * and records the stop. Continue compares the current stop with the furthest one reached to choose
 * between playing and jumping, and closes when no stop lies ahead.
 */
#include "client/toolkit/lists/animated_slideshow.h"

#include <algorithm>

#include "base/log.h"
#include "engine/animation/animator.h"
#include "engine/assets/codecs.h"

namespace game {

namespace {

constexpr const char* PAUSE_OPERATION = "PauseAtEvent";
/// The story waits this far behind a pause point, so that the event doesn't fire again.
constexpr float FRAME_MARGIN = 0.001f;

}  // namespace

void AnimatedSlideshow::Describe(Fields& fields) {
  fields.Add("clip", clip_);
  fields.Add("Continue", &AnimatedSlideshow::Continue);
  fields.Add("Back", &AnimatedSlideshow::Back);
  fields.Add("Close", &AnimatedSlideshow::Close);
  fields.Add(PAUSE_OPERATION, &AnimatedSlideshow::PauseAtEvent);
}

void AnimatedSlideshow::Continue() {
  const std::optional<float> next = GetEventAfterTime(CurrentTime());
  if (!next) return Close();
  // With stops at 2, 5 and 8, going back from 5 to 2 leaves `latestEvent_` at 5. Continue then
  // jumps to 5, and from there plays on towards 8.
  if (!currentEvent_ || *currentEvent_ < latestEvent_) return HoldAt(*next);
  currentEvent_.reset();
  GetComponent<Animator>()->SetSpeed(1);
}

void AnimatedSlideshow::Back() {
  // A held story stands just past its stop, so the search has to begin before that stop, or it
  // would find the same one again.
  const float time = currentEvent_ ? *currentEvent_ - 2 * FRAME_MARGIN : CurrentTime();
  if (const std::optional<float> previous = GetEventBeforeTime(time)) HoldAt(*previous);
}

void AnimatedSlideshow::Close() {
  if (!eventChannel_) return Log::Error("[SLIDESHOW] Unable to close slideshow. Event channel not set.");
  SendEvent("Complete");
}

void AnimatedSlideshow::HoldAt(float time) {
  currentEvent_ = time;
  latestEvent_ = std::max(latestEvent_, time);
  const Ref<Animator> animator = GetComponent<Animator>();
  animator->SetSpeed(0);
  // Play takes the time as a share of the clip, which CurrentTime turns back into seconds. The
  // lower bound keeps a clip without length from dividing by zero.
  animator->Play(animator->CurrentStateName(), 0, (time + FRAME_MARGIN) / std::max(clip_->Length(), FRAME_MARGIN));
}

float AnimatedSlideshow::CurrentTime() const {
  return GetComponent<Animator>()->CurrentNormalizedTime() * std::max(clip_->Length(), FRAME_MARGIN);
}

std::optional<float> AnimatedSlideshow::GetEventAfterTime(float time) const {
  for (const AnimationEvent& event : clip_->Events()) {
    if (event.Operation == PAUSE_OPERATION && event.Time >= time) return event.Time;
  }
  return std::nullopt;
}

std::optional<float> AnimatedSlideshow::GetEventBeforeTime(float time) const {
  std::optional<float> found;
  for (const AnimationEvent& event : clip_->Events()) {
    // The last match wins, so the events have to be in the order of their times.
    if (event.Operation == PAUSE_OPERATION && event.Time <= time) found = event.Time;
  }
  return found;
}

}  // namespace game
