//     RandomizeAnimationOffset: {animationName: sway}     # "idle" by default
#pragma once

#include <string>

#include "engine/scene/scene_component.h"

namespace game {

/// Starts one clip of each `ClipPlayer` on its object and below at a random time, so that they don't move in step.
class RandomizeAnimationOffset final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnStart() override;

  std::string animationName_ = "idle";
};

}  // namespace game
