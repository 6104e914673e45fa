//     ShadowDistance: {shadowDistance: 35}     # in metres
#pragma once

#include "engine/scene/scene_component.h"

namespace game {

/// Changes how far from the camera live shadows reach, while it is enabled.
class ShadowDistance final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

  /// Puts back the distance that it replaced.
  void ResetShadowQuality();

 private:
  void OnEnabled() override;
  void OnDisabled() override { ResetShadowQuality(); }

  float shadowDistance_ = 0;
  float previousDistance_ = 0;
};

}  // namespace game
