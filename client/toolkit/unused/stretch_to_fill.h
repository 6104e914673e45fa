//     Image: {sprite: backdrop.svg}
//     StretchToFill: {}
#pragma once

#include "engine/scene/scene_component.h"

namespace game {

/// Makes the image beside it cover its parent without distortion, and then removes itself. The anchors decide which
/// part stays in view: an image that is anchored at the left edge sticks out on the right.
class StretchToFill final : public SceneComponent {
 private:
  void OnCreated() override { Fit(); }
  void OnFrame() override { Fit(); }

  /// Does nothing while the parent or the image has no size.
  void Fit();
};

}  // namespace game
