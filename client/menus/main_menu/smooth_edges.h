#pragma once

#include "engine/scene/scene_component.h"

namespace game {

/// While it is enabled, the whole screen is drawn with several samples for each pixel. It is for a scene with a few
/// large models, whose jagged edges would be plain to see. It does nothing if the player has chosen coarse models, and
/// gives up on a device that is too slow for it.
///
///     SmoothEdges: {}
class SmoothEdges final : public SceneComponent {
 public:
  static constexpr int SAMPLES = 4;

 private:
  void OnFrame() override;
  void OnDisabled() override;

  int slowFrames_ = 0;  // in a row
};

}  // namespace game
