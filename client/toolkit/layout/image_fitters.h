#pragma once

#include "engine/canvas/sprite.h"
#include "engine/scene/scene_component.h"

//     Image: {}
//     AspectRatioFitter: {}
//     ImageAspectRatioFitter: {}

namespace game {

/// Gives the `AspectRatioFitter` beside it the shape of each new sprite of the image.
class ImageAspectRatioFitter final : public SceneComponent {
 private:
  void OnLateFrame() override { UpdateAspectRatio(); }

  void UpdateAspectRatio();

  Ref<Sprite> lastSprite_;
};

}  // namespace game
