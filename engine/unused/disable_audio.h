#pragma once

#include "engine/scene/scene_component.h"

namespace game {

/// Silences all sound while it is enabled. The listener's volume comes back when the last of them is disabled.
class DisableAudio final : public SceneComponent {
 private:
  void OnEnabled() override;
  void OnDisabled() override;
};

}  // namespace game
