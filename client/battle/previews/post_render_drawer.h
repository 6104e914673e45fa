#pragma once

#include "engine/graphics/camera_events.h"
#include "engine/scene/scene_component.h"

namespace game {

/// A component that draws into the battle camera's picture after the scene, while it is enabled.
class PostRenderDrawer : public SceneComponent {
 protected:
  virtual void OnPostRender() = 0;

 private:
  void OnEnabled() final { CameraEvents::PostRender().Subscribe<&PostRenderDrawer::OnPostRender>(this); }
  void OnDisabled() final { CameraEvents::PostRender().Unsubscribe<&PostRenderDrawer::OnPostRender>(this); }
};

}  // namespace game
