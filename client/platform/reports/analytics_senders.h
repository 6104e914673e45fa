//     SendSettingsAnalytics: {}
#pragma once

#include "engine/scene/scene_component.h"

namespace game {

/// On the settings screen. It reports all settings when the screen goes away, whether or not one has changed.
class SendSettingsAnalytics final : public SceneComponent {
 private:
  void OnDestroyed() override;
};

}  // namespace game
