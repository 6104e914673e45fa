//     ManagedAudioListener: {priority: 10}   # default 0
#pragma once

#include "engine/audio/audio_listener.h"
#include "engine/scene/scene_component.h"

namespace game {

/// Keeps exactly one `AudioListener` in the scene. When it is enabled it takes the listener over and destroys the
/// component that held it, unless that one has a higher priority. When the holder is destroyed, the listener moves to a
/// backup object.
class ManagedAudioListener final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnEnabled() override;
  void OnDestroyed() override;

  int priority_ = 0;
  Ref<AudioListener> listener_;
};

}  // namespace game
