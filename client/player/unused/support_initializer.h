//     SupportInitializer: {}
#pragma once

#include "engine/scene/scene_component.h"

namespace game {

/// Makes sure that the `SupportService` exists.
class SupportInitializer final : public SceneComponent {
 private:
  void OnCreated() override;
};

}  // namespace game
