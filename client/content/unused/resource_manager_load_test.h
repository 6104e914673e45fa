//     ResourceManagerLoadTest: {}
#pragma once

#include "engine/scene/scene_component.h"

namespace game {

/// For developers: loads the template "DebugGraphic" four times within two seconds, and puts each into the scene.
class ResourceManagerLoadTest final : public SceneComponent {
 private:
  void OnStart() override;
  void LoadGraphic();
};

}  // namespace game
