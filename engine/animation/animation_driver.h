#pragma once

#include <vector>

#include "engine/animation/animation_clip.h"
#include "engine/scene/scene_component.h"

namespace game {

/// The base of the components that play clips. While they are active and enabled, they run in each frame after the
/// routines and before `OnLateFrame`. One that another's clip activates runs in the same frame.
class AnimationDriver : public SceneComponent {
 public:
  /// All that it can play.
  virtual std::vector<const AnimationClip*> GetClips() const = 0;

 protected:
  /// A class that overrides this calls it too.
  void OnEnabled() override;

 private:
  class List;

  virtual void Animate() = 0;

  bool isListed_ = false;
};

}  // namespace game
