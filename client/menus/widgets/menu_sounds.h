#pragma once

#include <vector>

#include "engine/audio/audio_asset.h"
#include "engine/audio/audio_clip.h"
#include "engine/scene/scene_component.h"

namespace game {

/// The flat sounds of a node of the campaign's map, for its events and clips.
///
///     MapNodeSounds: {completeEffect: complete.yaml, unlockEffect: unlock.yaml}
class MapNodeSounds final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  void PlaySoundCompleteEffect();
  void PlaySoundUnlockEffect();

 private:
  Ref<AudioAsset> completeEffect_;
  Ref<AudioAsset> unlockEffect_;
};

/// Has clips loaded with its template, and plays nothing.
///
///     SoundFxArray: {sounds: [a.sound, b.sound]}
class SoundFxArray final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  std::vector<Ref<AudioClip>> sounds_;
};

/// Plays nothing, and warns of templates that still have it.
class PlaySoundEffectOnStart final : public SceneComponent {
 private:
  void OnCreated() override;
};

}  // namespace game
