//     SoundEffect:
//       soundEffect: sounds/ui/reward.yaml   # an AudioAsset
//       playOnTransform: true                # false for a flat sound
//       playOnStart: true
//       playOnDestroy: false
#pragma once

#include "engine/audio/audio_asset.h"
#include "engine/scene/scene_component.h"

namespace game {

/// Plays a sound when its object starts or is destroyed, or when an event calls it.
class SoundEffect final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  void PlaySoundEffect() { PlaySoundEffectIndex(AudioAsset::RANDOM_CLIP); }
  void PlaySoundEffectIndex(int index);

 private:
  void OnStart() override;
  void OnDestroyed() override;

  Ref<AudioAsset> soundEffect_;
  bool playOnTransform_ = true;
  bool playOnStart_ = true;
  bool playOnDestroy_ = false;
};

}  // namespace game
