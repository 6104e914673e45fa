#include "client/menus/unit/covers_screens_below.h"

#include <utility>

#include "client/flow/flow_scene_object.h"
#include "engine/app/app.h"
#include "engine/canvas/canvas.h"
#include "engine/graphics/camera.h"

namespace game {

void CoversScreensBelow::OnEnabled() {
  for (const Ref<FlowSceneObject>& screen : App::Current().GetScene().FindComponents<FlowSceneObject>()) {
    if (&screen->Owner() == &Owner()) continue;
    for (const Ref<Canvas>& canvas : screen->GetComponentsInChildren<Canvas>()) {
      if (canvas->IsEnabled() && canvas->IsRoot()) hidden_.push_back(canvas);
    }
    for (const Ref<Camera>& camera : screen->GetComponentsInChildren<Camera>()) {
      if (camera->IsEnabled()) hidden_.push_back(camera);
    }
  }
  for (const Ref<SceneComponent>& each : hidden_) each->SetEnabled(false);
}

void CoversScreensBelow::OnDisabled() {
  for (const Ref<SceneComponent>& each : std::exchange(hidden_, {})) {
    if (each) each->SetEnabled(true);
  }
}

}  // namespace game
