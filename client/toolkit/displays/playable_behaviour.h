// The base of what can be played, stopped, rewound and skipped. All such components have these fields:
//
//     RichTextTypeWriter:
//       playAutomatically: true        # before its first frame
//       delay: 0.5                     # seconds between `Play` and the start of the work
//       started: [Hint.Hide]           # also `stopped` and `finished`
//
// Templates can call Play, Stop, Rewind and SkipToEnd.
#pragma once

#include "engine/assets/wired_event.h"
#include "engine/scene/scene_component.h"

namespace game {

class PlayableBehaviour : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  /// From `Play` until `Stop`, even after it has finished by itself.
  bool IsPlaying() const { return isPlaying_; }
  bool PlayAutomatically() const { return playAutomatically_; }
  void SetPlayAutomatically(bool plays) { playAutomatically_ = plays; }

  /// On an inactive object, the delay begins when that is activated.
  void Play();
  void Stop();
  virtual void Rewind() {}
  /// If it is playing, it raises `Finished` and stops.
  virtual void SkipToEnd();

  WiredEvent<>& Started() { return started_; }
  WiredEvent<>& Stopped() { return stopped_; }
  WiredEvent<>& Finished() { return finished_; }

 protected:
  /// After the delay.
  virtual void OnPlay() {}
  virtual void OnStop() {}
  /// A class that overrides it calls it too.
  void OnEnabled() override;

  /// Whether it is playing and its delay is over.
  bool IsUnderWay() const { return isUnderWay_; }

 private:
  void OnStart() final;
  void ScheduleOnPlay();

  bool playAutomatically_ = false;
  float delay_ = 0;
  WiredEvent<> started_;
  WiredEvent<> stopped_;
  WiredEvent<> finished_;
  bool isPlaying_ = false;
  bool isUnderWay_ = false;
  RoutineHandle delayedPlay_;
};

}  // namespace game
