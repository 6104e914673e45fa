#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "client/flow/screen_parts.h"
#include "engine/scene/scene_component.h"

namespace game {

class DynamicLocalize;

/// Why the player can't do something yet, as terms for a popup. For an empty one, the popup keeps its own.
struct Refusal {
  std::string_view Title = {};  // the locked button may show it too, so it should tell what to do
  std::string_view Message = {};
  std::string_view Button = {};
  /// The event that shows the popup, for one that leads on. By default, it only informs.
  std::string_view Output = {};

  /// Asks the flow for the popup.
  void SendTo(EventChannel& channel) const;
  bool operator==(const Refusal&) const = default;
};

/// The base of a button with a rule. A click sends its event if the rule holds, and otherwise asks the flow for a popup
/// that says why not. Meanwhile the bool "Locked" of the animator on or below its object is true, which gives a button
/// of the kit a padlock. It sits beside a `Button`, and listens while it is enabled.
///
///     eventName: ShowStore
///     reason: Requirement     # a DynamicLocalize that gets the title of the refusal; optional
class ButtonValidator : public SceneComponent, public IEventSender {
 public:
  static constexpr const char* NOTIFICATION_OUTPUT = "ShowNotificationPopup";

  void Describe(Fields& fields) override;

  /// The events that it can send.
  std::vector<std::string> Outputs() const { return {NOTIFICATION_OUTPUT, DefaultOutput()}; }

 protected:
  virtual std::string DefaultOutput() const { return eventName_; }
  /// None lets the click through. It is asked in every frame, so that the look never lags behind.
  virtual std::optional<Refusal> GetValidationError() = 0;

  // A class that overrides these calls them too.
  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;

 private:
  void OnButtonClick();
  void Show(const std::optional<Refusal>& refusal);

  std::string eventName_;
  Ref<DynamicLocalize> reason_;
  std::optional<Refusal> shown_;
};

/// The way into a part of the game, which one function opens. It needs no class of its own:
///
///     std::optional<Refusal> WhyNoStore();
///     classes.Register<GatedButton<WhyNoStore>>("StoreButton");
///
///     StoreButton: {eventName: ShowStore}
template <std::optional<Refusal> WhyNot()>
class GatedButton : public ButtonValidator {
  std::optional<Refusal> GetValidationError() final { return WhyNot(); }
};

}  // namespace game
