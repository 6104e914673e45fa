#pragma once

#include "client/battle/effects/basic_effect.h"
#include "engine/animation/curve.h"
#include "engine/math/vectors.h"
#include "engine/scene/scene_component.h"

namespace game {

/// Brings the camera below it in from another place. Both poses are local, so the flight ends wherever the rig is then.
///
///     CameraIntro:
///       startPosition: [0, 0, 40]
///       startRotation: [-10, 20, 0]
///       duration: 3
///       path: [0, 1]                 # how far it has come, over the duration
class CameraIntro final : public SceneComponent, public IBasicEffect {
 public:
  void Describe(Fields& fields) override;

  void Play() override;
  void Stop() override { Place(duration_); }
  bool IsPlaying() const override { return elapsedTime_ < duration_; }

 private:
  void OnCreated() override { elapsedTime_ = duration_; }
  void OnFrame() override;
  void Place(float time);

  Vector3 startPosition_{0};
  Vector3 startRotation_{0};
  float duration_ = 3;
  Curve path_ = Curve::Linear(0, 0, 1, 1);
  float elapsedTime_ = 0;
};

/// Plays the effect on or above the main camera when a player's first battles begin.
///
///     TutorialGameCameraEffectStarter: {}
class TutorialGameCameraEffectStarter final : public SceneComponent {
 private:
  void OnStart() override;
};

}  // namespace game
