// The sounds of units and buildings. Every sound is optional, and goes on when its graphic is gone.
#pragma once

#include <optional>

#include "client/battle/view/graphic_parts.h"
#include "client/battle/view/visualizers.h"
#include "engine/audio/audio_asset.h"
#include "engine/scene/scene_component.h"

namespace game {

/// Beside the unit's `ClipPlayer`, whose attack clips have the event "PlayAttackSound".
///
///     BaseUnitAudio:
///       deploySound: deploy.yaml   # flat, so that it is heard from anywhere
///       attackSound: sword.yaml
///       deathSound: fall.yaml
///       playDeployOnStart: true
///       playDeathOnDestroy: true
class BaseUnitAudio final : public SceneComponent, public IGraphicsDestructionObserver {
 public:
  void Describe(Fields& fields) override;

  void PlayDeploySound();
  void PlayAttackSound() { PlayAttackSoundIndex(AudioAsset::RANDOM_CLIP); }
  void PlayAttackSoundIndex(int index);
  void PlayDeathSound();

  void BeforeDestroy() override;
  void BeforeDestroyImmediate() override {}

 private:
  void OnStart() override;

  Ref<AudioAsset> attackSound_;
  Ref<AudioAsset> deploySound_;
  Ref<AudioAsset> deathSound_;
  bool playDeployOnStart_ = true;
  bool playDeathOnDestroy_ = true;
};

/// Plays when its entity leaves the match, but not when the whole view is closed.
///
///     DestructionAudio: {destructionSound: collapse.yaml}
class DestructionAudio final : public SceneComponent, public IGraphicsDestructionObserver {
 public:
  void Describe(Fields& fields) override;

  void BeforeDestroy() override;
  void BeforeDestroyImmediate() override {}

 private:
  Ref<AudioAsset> destructionSound_;
};

/// Plays whenever the health is lower than it has ever been.
///
///     OnHitAudio: {OnHitSound: thud.yaml}
class OnHitAudio final : public SceneComponent, public IHealthVisualizer {
 public:
  void Describe(Fields& fields) override;

  void SetHealth(Fixed health, bool hide) override;

 private:
  Ref<AudioAsset> onHitSound_;
  std::optional<Fixed> previousHealth_;
};

/// For the event "PlayMoveSound" of clips.
///
///     MoveAudio: {MoveSound: step.yaml}
class MoveAudio final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  void PlayMoveSound();

 private:
  Ref<AudioAsset> moveSound_;
};

}  // namespace game
