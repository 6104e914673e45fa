#pragma once

#include "engine/scene/scene_component.h"
#include "engine/scene/scene_object.h"

// Components without fields: `DestroyWhenNoChildren: {}`.

namespace game {

/// Destroys its object once that has no children, as when the effects that hang on it have ended.
class DestroyWhenNoChildren final : public SceneComponent {
 private:
  void OnLateFrame() override {
    if (Owner().Children().empty()) Owner().Destroy();
  }
};

/// Deactivates its object when that is active for the first time.
class DisableOnAwake final : public SceneComponent {
 private:
  void OnCreated() override { Owner().SetActive(false); }
};

}  // namespace game
