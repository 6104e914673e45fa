#include "client/toolkit/popups/popup_trigger.h"

#include <utility>

namespace game {

bool PopupTrigger::Evaluate() {
  if (!IsValid()) return false;
  popupIsActive_ = true;
  OnBecameActive();
  SendEvent(EventName(), GetEventData());
  return true;
}

void PopupTrigger::BecameInteractive() {
  if (std::exchange(popupIsActive_, false)) OnBecameInactive();
}

}  // namespace game
