#pragma once

#include "engine/audio/audio_asset.h"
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

}  // namespace game
