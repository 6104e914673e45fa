/*
 * Collects the root canvases and cameras of the other screens once, on creation, then switches
 * them off and on again along with this component.
 */
#include "client/menus/unit/covers_screens_below.h"

#include <utility>

#include "client/flow/flow_scene_object.h"
#include "engine/app/app.h"
#include "engine/canvas/canvas.h"
#include "engine/graphics/camera.h"

namespace game {

void CoversScreensBelow::OnCreated() {
  for (const Ref<FlowSceneObject>& screen : App::Current().GetScene().FindComponents<FlowSceneObject>()) {
    if (Owner().IsInside(screen->Owner())) continue;
    for (const Ref<Canvas>& canvas : screen->GetComponentsInChildren<Canvas>()) {
      if (canvas->IsRoot()) below_.push_back(canvas);
    }
    for (const Ref<Camera>& camera : screen->GetComponentsInChildren<Camera>()) below_.push_back(camera);
  }
}

void CoversScreensBelow::OnEnabled() {
  for (const Ref<SceneComponent>& each : below_) {
    // What was already off isn't noted in hidden_, so OnDisabled won't switch on something that
    // others had turned off.
    if (!each || !each->IsEnabled()) continue;
    each->SetEnabled(false);
    hidden_.push_back(each);
  }
}

void CoversScreensBelow::OnDisabled() {
  // Emptying the list first lets the next OnEnabled start afresh. A screen may be gone by now,
  // hence the check.
  for (const Ref<SceneComponent>& each : std::exchange(hidden_, {})) {
    if (each) each->SetEnabled(true);
  }
}

}  // namespace game
