//     UIAudio: {clickAudio: sounds/ui/click.yaml}
#pragma once

#include "engine/audio/audio_asset.h"
#include "engine/scene/scene_component.h"

namespace game {

/// Plays a sound of the interface, without a place in the world.
class UIAudio : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  void Play();

 private:
  Ref<AudioAsset> clickAudio_;
};

}  // namespace game
