#pragma once

#include "client/battle/effects/basic_effect.h"
#include "engine/scene/scene_component.h"

namespace game {

class Material;
class ParticleSystem;

/// Burns away what has a material with shaders/dissolve.shader, and then hides its own object.
///
///     DissolveController: {gateDoorMaterial: door.yaml, startDelay: 0.5, dissolveSpeed: 2, ashesParticleSystem: Ashes}
class DissolveController final : public SceneComponent, public IBasicEffect {
 public:
  void Describe(Fields& fields) override;

  void Play() override;
  void Stop() override { Reset(); }
  /// False during the delay.
  bool IsPlaying() const override { return isPlaying_; }
  /// Without the delay.
  void InstantPlay();
  /// Shows the object whole again.
  void Reset();

 private:
  void OnCreated() override { UpdateTransitionVisuals(); }
  void OnFrame() override;
  void UpdateTransitionVisuals();

  float startDelay_ = 0;
  float dissolveSpeed_ = 1;
  Ref<Material> gateDoorMaterial_;
  Ref<ParticleSystem> ashesParticleSystem_;

  float transitionFactor_ = 0;
  bool isPlaying_ = false;
};

}  // namespace game
