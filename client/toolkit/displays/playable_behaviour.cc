/*
 * Runs a cycle of start, delay, work and stop on two flags and one routine. Play sets isPlaying_
 * and schedules OnPlay; isUnderWay_ follows when the delay ends. Stop clears both, cancels a
 * waiting delay and calls OnStop.
 */
#include "client/toolkit/displays/playable_behaviour.h"

#include "engine/assets/codecs.h"
#include "engine/scene/scene_object.h"

namespace game {

void PlayableBehaviour::Describe(Fields& fields) {
  fields.Add("playAutomatically", playAutomatically_);
  fields.Add("delay", delay_);
  fields.Add("started", started_);
  fields.Add("stopped", stopped_);
  fields.Add("finished", finished_);
  fields.Add("Play", &PlayableBehaviour::Play);
  fields.Add("Stop", &PlayableBehaviour::Stop);
  fields.Add("Rewind", &PlayableBehaviour::Rewind);
  fields.Add("SkipToEnd", &PlayableBehaviour::SkipToEnd);
}

void PlayableBehaviour::Play() {
  if (std::exchange(isPlaying_, true)) return;
  ScheduleOnPlay();
  started_.Raise();
}

void PlayableBehaviour::Stop() {
  if (!std::exchange(isPlaying_, false)) return;
  delayedPlay_.Stop();
  isUnderWay_ = false;
  OnStop();
  stopped_.Raise();
}

void PlayableBehaviour::SkipToEnd() {
  if (!isPlaying_) return;
  // Raised while isPlaying_ is still true, so Finished comes before Stopped.
  finished_.Raise();
  Stop();
}

void PlayableBehaviour::OnEnabled() {
  // Catches a Play whose work hasn't begun, as on an inactive object. The other two checks keep
  // OnPlay from being scheduled twice.
  if (isPlaying_ && !isUnderWay_ && !delayedPlay_.IsRunning()) ScheduleOnPlay();
}

void PlayableBehaviour::OnStart() {
  if (playAutomatically_) Play();
}

void PlayableBehaviour::ScheduleOnPlay() {
  if (!Owner().IsActive()) return;
  delayedPlay_ = CallLater(delay_, [this] {
    isUnderWay_ = true;
    OnPlay();
  });
}

}  // namespace game
