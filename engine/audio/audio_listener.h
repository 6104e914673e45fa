#pragma once

#include "engine/scene/scene_component.h"

namespace game {

/// The place from which sounds in the world are heard. Of several, the one that was enabled last counts. Without any,
/// all sounds are flat. Cameras get theirs from a `ManagedAudioListener`.
class AudioListener final : public SceneComponent {
 private:
  void OnEnabled() override;
  void OnDisabled() override;
};

}  // namespace game
