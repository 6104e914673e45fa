#pragma once

#include "engine/scene/scene_component.h"
#include "engine/scene/scene_object.h"

namespace game {

/// Destroys its object once that has no children, as when the effects that hang on it have ended.
///
///     DestroyWhenNoChildren: {}
class DestroyWhenNoChildren final : public SceneComponent {
 private:
  void OnLateFrame() override {
    if (Owner().Children().empty()) Owner().Destroy();
  }
};

}  // namespace game
