// Shakes for effects. Explosions shake the battle's camera by themselves, through its `CameraShaker`.
#pragma once

#include <string>

#include "client/battle/effects/basic_effect.h"
#include "engine/effects/scene_behaviour_cached.h"
#include "engine/math/vectors.h"

namespace game {

/// Shakes its object with noise that fades evenly, and puts it back. The rest position is local, so the object can ride
/// on a rig that moves.
///
///     CameraShake: {shakeProperties: {duration: 0.35, magnitude: 0.3}}
class CameraShake final : public SceneBehaviourCached, public IBasicEffect {
 public:
  struct ShakeProperties {
    void Describe(Fields& fields);

    float Duration = 0.35f;
    float Magnitude = 0.3f;  // in metres
  };

  void Describe(Fields& fields) override;

  void Play() override { remainingTime_ = shakeProperties_.Duration; }
  void Stop() override;
  bool IsPlaying() const override { return remainingTime_ > 0; }

  void Shake(float magnitude, float duration) { Shake({duration, magnitude}); }
  void Shake(const ShakeProperties& properties);

 private:
  void OnCreated() override;
  void OnFrame() override;

  ShakeProperties shakeProperties_;
  Vector3 initialPosition_{0};
  float remainingTime_ = 0;
};

/// Plays a shake on the `CameraShake` of the main camera, or of the object with a tag. The battle's camera has none of
/// its own, so effects in a battle need the tag:
///
///     CameraShakeFX: {shapeProperties: {duration: 0.6, magnitude: 0.8}, useMainCamera: false, cameraTag: Tremor}
class CameraShakeFX final : public SceneBehaviourCached, public IBasicEffect {
 public:
  void Describe(Fields& fields) override;

  void Play() override;
  void Stop() override;
  bool IsPlaying() const override { return cameraShake_ && cameraShake_->IsPlaying(); }

 private:
  bool useMainCamera_ = true;
  std::string cameraTag_;
  CameraShake::ShakeProperties shapeProperties_;
  Ref<CameraShake> cameraShake_;
};

}  // namespace game
