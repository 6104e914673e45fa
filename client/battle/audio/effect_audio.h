// Loops that last as long as an effect is seen. Every sound is optional, and flat with `playOnTransform: false`.
#pragma once

#include "client/battle/audio/held_loop.h"
#include "client/battle/view/graphic_parts.h"
#include "engine/audio/audio_asset.h"
#include "engine/effects/particle_system.h"
#include "engine/scene/scene_component.h"

namespace game {

/// Is heard while its object is active.
///
///     StatusEffectAudio: {start: ignite.yaml, loop: burn.yaml, end: fizzle.yaml}
class StatusEffectAudio final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnStart() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override { loopSession_.Stop(); }
  Transform* Place() { return playOnTransform_ ? &GetTransform() : nullptr; }

  Ref<AudioAsset> start_;
  Ref<AudioAsset> loop_;
  Ref<AudioAsset> end_;
  bool playOnTransform_ = true;
  HeldLoop loopSession_;
  bool hasStarted_ = false;
};

/// Is heard while the `ParticleSystem` beside it is alive. `end` also plays when the entity leaves the match, and when
/// the object is destroyed.
///
///     LoopingParticleAudio: {start: ignite.yaml, sound: burn.yaml, end: fizzle.yaml}
class LoopingParticleAudio final : public SceneComponent, public IGraphicsDestructionObserver {
 public:
  void Describe(Fields& fields) override;

  void BeforeDestroy() override;
  void BeforeDestroyImmediate() override {}

 private:
  void OnStart() override { particleEffect_ = GetComponent<ParticleSystem>(); }
  void OnFrame() override;
  void OnDestroyed() override { StopLoop(); }
  void StopLoop();
  Transform* Place() { return playOnTransform_ ? &GetTransform() : nullptr; }

  Ref<AudioAsset> start_;
  Ref<AudioAsset> sound_;
  Ref<AudioAsset> end_;
  bool playOnTransform_ = true;
  Ref<ParticleSystem> particleEffect_;
  HeldLoop loopSession_;
  bool hasEnded_ = false;
};

}  // namespace game
