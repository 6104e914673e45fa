//     TurretAudio:
//       attackSound: shot.yaml
//       rotationSound: gears.yaml   # loops while it turns
//       destructionSound: wreck.yaml
#pragma once

#include "client/battle/audio/held_loop.h"
#include "client/battle/view/graphic_parts.h"
#include "client/battle/view/visualizers.h"
#include "engine/audio/audio_asset.h"
#include "engine/scene/scene_component.h"

namespace game {

/// The sounds of a turret. All are optional.
class TurretAudio final : public SceneComponent, public IGraphicsDestructionObserver, public ITurretVisualizer {
 public:
  void Describe(Fields& fields) override;

  void PlayAttackSound();
  void PlayDestructionSound();
  void StartLoop() { loopSession_.Start(rotationSound_, &GetTransform()); }
  void StopLoop() { loopSession_.Stop(); }

  void UpdateVisuals(float yaw, float pitch, bool fired) override;
  void BeforeDestroy() override;
  // Unlike `BeforeDestroy`, this plays no wreck sound. The loop is still ended by `OnDestroyed`.
  void BeforeDestroyImmediate() override {}

 private:
  // After `BeforeDestroy` the session has already been given up, so this second stop has nothing
  // left to fade.
  void OnDestroyed() override { StopLoop(); }

  Ref<AudioAsset> attackSound_;
  Ref<AudioAsset> destructionSound_;
  Ref<AudioAsset> rotationSound_;
  // The angles of the previous update. They start at 0, so a turret whose first update shows
  // another angle counts as turning for that update.
  float lastYaw_ = 0;
  float lastPitch_ = 0;
  bool isWrecked_ = false;
  HeldLoop loopSession_;
};

}  // namespace game
