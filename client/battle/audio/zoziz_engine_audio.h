//     ZozizEngineAudio:
//       deploySound: build.yaml   # flat
//       turnSound: ratchet.yaml   # once for every few degrees
//       attackSound: launch.yaml
//       destructionSound: wreck.yaml
#pragma once

#include <optional>

#include "client/battle/previews/aimable.h"
#include "client/battle/view/graphic_parts.h"
#include "engine/audio/audio_asset.h"
#include "engine/scene/scene_component.h"

namespace game {

/// The sounds of a siege engine. All are optional.
class ZozizEngineAudio final : public SceneComponent,
                               public IGraphicsDestructionObserver,
                               public IZozizEngineVisualizer {
 public:
  static constexpr float DEGREES_PER_TURN_SOUND = 3;

  void Describe(Fields& fields) override;

  void PlayDeploySound();
  void PlayAttackSound();
  void PlayDestructionSound();

  void UpdateVisuals(const Visuals& visuals) override;
  void BeforeDestroy() override { PlayDestructionSound(); }
  void BeforeDestroyImmediate() override {}

 private:
  void OnStart() override { PlayDeploySound(); }

  Ref<AudioAsset> deploySound_;
  Ref<AudioAsset> turnSound_;
  Ref<AudioAsset> attackSound_;
  Ref<AudioAsset> destructionSound_;
  std::optional<float> lastHeardAngle_;
};

}  // namespace game
