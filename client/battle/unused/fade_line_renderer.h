#pragma once

#include "engine/math/color.h"
#include "engine/math/vectors.h"
#include "engine/scene/scene_component.h"

namespace game {

/// Fades the `LineRenderer` beside it as its object turns edge-on to the main camera, from one side only.
///
///     FadeLineRenderer: {}
class FadeLineRenderer final : public SceneComponent {
 public:
  /// From 0 to 1. Both directions have the length 1.
  static float GetOpacity(Vector3 forward, Vector3 fromCamera);

 private:
  void OnStart() override;
  void OnFrame() override;

  Color origColor_ = WHITE;
};

}  // namespace game
