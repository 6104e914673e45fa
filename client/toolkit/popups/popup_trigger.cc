#include "client/toolkit/popups/popup_trigger.h"

#include <utility>

#include "client/flow/flow_scene_object.h"

namespace game {

bool PopupTrigger::Evaluate() {
  if (!IsValid()) return false;
  popupIsActive_ = true;
  OnBecameActive();
  SendEvent(EventName(), GetEventData());
  if (IsAlive()) CoverScreen();
  return true;
}

// The flow tells the screen only in the next frame that it is covered. Until then a second popup could open over the
// first, and nobody would hear of one that the player closes at once.
void PopupTrigger::CoverScreen() const {
  if (const Ref<FlowSceneObject> screen = GetComponentInParents<FlowSceneObject>()) screen->FlowUpdate(false);
}

void PopupTrigger::BecameInteractive() {
  if (std::exchange(popupIsActive_, false)) OnBecameInactive();
}

}  // namespace game
