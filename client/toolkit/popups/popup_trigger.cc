#include "client/toolkit/popups/popup_trigger.h"

#include <utility>

#include "client/flow/flow_scene_object.h"

namespace game {

bool PopupTrigger::Evaluate() {
  if (!IsValid()) return false;
  popupIsActive_ = true;
  OnBecameActive();
  SendEvent(EventName(), GetEventData());
  if (IsAlive()) KeepOthersWaiting();
  return true;
}

// The flow tells the screen only in the next frame that it is covered. Until then a second popup could open over the
// first.
void PopupTrigger::KeepOthersWaiting() const {
  const Ref<FlowSceneObject> screen = GetComponentInParents<FlowSceneObject>();
  if (!screen) return;
  for (const auto& trigger : screen->GetComponentsInChildren<PopupTrigger>()) trigger->IsInteractive = false;
}

void PopupTrigger::BecameInteractive() {
  if (std::exchange(popupIsActive_, false)) OnBecameInactive();
}

}  // namespace game
