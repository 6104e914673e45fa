#pragma once

#include "engine/scene/scene_component.h"

namespace game {

/// Draws its object over the rest of its screen, wherever it stands there, but below the popups over that screen. Of
/// several, the last that appeared is on top.
///
///     Canvas: {}
///     TopOfScreen: {}
class TopOfScreen final : public SceneComponent {
 private:
  void OnEnabled() override { OnLateFrame(); }
  /// A screen's place changes when others come and go. Late, so that it isn't below its own screen for a frame.
  void OnLateFrame() override;
};

}  // namespace game
