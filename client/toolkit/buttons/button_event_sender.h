#pragma once

#include <string>

#include "client/flow/screen_parts.h"
#include "client/toolkit/buttons/button_facade.h"

namespace game {

/// Sends an event to the flow when its button is clicked.
///
///     ButtonEventSender: {eventName: ShowArmy}
class ButtonEventSender : public ButtonFacade, public IEventSender {
 public:
  void Describe(Fields& fields) override;

  const std::string& EventName() const { return eventName_; }
  /// With an empty name, it only raises `OnClick`.
  void SetEventName(std::string eventName) { eventName_ = std::move(eventName); }

 protected:
  void OnButtonClick() override;

 private:
  std::string eventName_;
};

}  // namespace game
