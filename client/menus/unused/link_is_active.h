#pragma once

#include "engine/scene/scene_component.h"

namespace game {

/// Activates and deactivates another object together with its own.
///
///     LinkIsActive: {target: Shadow}
class LinkIsActive final : public SceneComponent {
 public:
  void Describe(Fields& fields) override;
  void UpdateTarget();

 private:
  void OnCreated() override { UpdateTarget(); }
  void OnEnabled() override { UpdateTarget(); }
  void OnDisabled() override { UpdateTarget(); }

  Ref<SceneObject> target_;
};

}  // namespace game
