#pragma once

#include "engine/audio/audio_asset.h"
#include "engine/audio/audio_player.h"
#include "engine/scene/transform.h"

namespace game {

/// A looping sound that a component starts and stops. The component has to stop it when it is destroyed.
class HeldLoop {
 public:
  /// The usual fade, in seconds.
  static constexpr float FADE = 0.5f;

  /// True from `Start` to `Stop`, even if a cooldown refused the sound. So it isn't tried again in every frame.
  bool IsHeld() const { return isHeld_; }
  /// Does nothing while it is held. The sound follows the transform, or is flat without one.
  void Start(const Ref<AudioAsset>& asset, Transform* place, float fadeIn = FADE);
  void Stop(float fadeOut = FADE);

 private:
  AudioSession session_;
  bool isHeld_ = false;
};

}  // namespace game
