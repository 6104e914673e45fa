#include "client/toolkit/buttons/button_event_sender.h"

#include "engine/assets/codecs.h"

namespace game {

void ButtonEventSender::Describe(Fields& fields) {
  ButtonFacade::Describe(fields);
  fields.Add("eventName", eventName_);
}

void ButtonEventSender::OnButtonClick() {
  ButtonFacade::OnButtonClick();
  if (eventChannel_ && !eventName_.empty()) SendEvent(eventName_);
}

}  // namespace game
