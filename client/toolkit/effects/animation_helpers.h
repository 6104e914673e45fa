#pragma once

#include "engine/scene/scene_component.h"
#include "engine/scene/transform.h"

//     LerpBetween: {from: Card, to: Slot, progress: 0}
//     ArcBetween: {from: Card, to: Field, height: 80, dots: Way, traveller: Hand, progress: 0}
//     DelayedAnimationPlay: {playAutomaticallyDelay: 0.5}      # beside a ClipPlayer, or with `anim`

namespace game {

class ClipPlayer;

/// Keeps its object's position, rotation and scale between those of two others. Clips animate `progress`. With `rises`
/// it goes up before it goes to the side, as a finger does that lifts a card out of a list.
class LerpBetween final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  Ref<Transform> From;
  Ref<Transform> To;
  float Progress = 0;

 private:
  void OnLateFrame() override;

  bool rises_ = false;
};

/// Draws an arc between two objects of a canvas: it spreads the children of one object along it, and keeps another on
/// its way. Clips animate `progress`.
class ArcBetween final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnLateFrame() override;

  Ref<Transform> from_;
  Ref<Transform> to_;
  float height_ = 0;  // above the higher end
  Ref<SceneObject> dots_;
  Ref<Transform> traveller_;
  float progress_ = 0;
};

/// Whenever it is enabled, shows the first frame of the default clip, and plays the clip after a delay. Without a delay
/// it waits for `PlayAfterDelay`.
class DelayedAnimationPlay final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  /// Does nothing unless the delay is above 0.
  void PlayAfterDelay(float delay);

 private:
  void OnEnabled() override;

  float playAutomaticallyDelay_ = 0;
  Ref<ClipPlayer> anim_;
  RoutineHandle routine_;
};

}  // namespace game
