#pragma once

#include <optional>
#include <string>
#include <vector>

#include "client/flow/screen_parts.h"
#include "engine/scene/scene_component.h"

namespace game {

/// The base of a button with a rule. A click sends its event if the rule holds, and otherwise asks the flow for a popup
/// that says why not. It sits beside a `Button`, and listens while it is enabled.
class ButtonValidator : public SceneComponent, public IEventSender {
 public:
  static constexpr const char* NOTIFICATION_OUTPUT = "ShowNotificationPopup";

  /// The terms of the popup. For an empty one, the popup keeps its own.
  struct Error {
    std::string Title;
    std::string Message;
    std::string Button;
  };

  /// The events that it can send.
  std::vector<std::string> Outputs() const { return {NOTIFICATION_OUTPUT, DefaultOutput()}; }

 protected:
  virtual std::string DefaultOutput() const = 0;
  /// None lets the click through.
  virtual std::optional<Error> GetValidationError() = 0;

  // A class that overrides these calls them too.
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void OnButtonClick();
};

}  // namespace game
