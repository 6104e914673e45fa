#pragma once

#include "engine/scene/scene_component.h"

//     ClampElasticScrollRect: {}       # beside a ScrollView whose bars hide automatically

namespace game {

/// Keeps the scroll view beside it from being pulled along an axis whose bar is hidden because the content fits.
class ClampElasticScrollRect final : public SceneComponent {
 private:
  void OnLateFrame() override;
};

}  // namespace game
