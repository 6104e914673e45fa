//     ApplySettingsOnDestroy: {}
#pragma once

#include "client/platform/settings/game_settings.h"
#include "engine/scene/scene_component.h"

namespace game {

/// For a screen whose sliders don't apply their settings at once.
class ApplySettingsOnDestroy final : public SceneComponent {
 private:
  void OnDestroyed() override { GameSettings::Apply(); }
};

}  // namespace game
