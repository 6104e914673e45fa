#pragma once

#include <optional>
#include <string>

#include "client/flow/screen_parts.h"
#include "client/toolkit/buttons/button_facade.h"
#include "client/toolkit/displays/select_object_event.h"
#include "client/toolkit/object_display.h"
#include "engine/localization/term.h"

namespace game {

class Label;
class Tooltip;
namespace core {
class GachaKey;
}

/// The base of a button that enters a mode of the game, or tells in a tooltip why it can't. It sets the bools "Locked"
/// and "IsReady" of its object's `Animator` once, when it starts.
///
///     lockedTooltip: Lock
class GameModeButton : public SceneComponent, public IEventSender {
 public:
  void Describe(Fields& fields) override;

 protected:
  void OnStart() override;

 private:
  virtual std::string EnterOutputEvent() const = 0;
  /// If it is locked, the term that says why.
  virtual std::optional<std::string> IsLocked() const { return std::nullopt; }

  void OnClick();

  Ref<Tooltip> lockedTooltip_;
};

/// Sends an event with the two terms that a popup shows.
///
///     ButtonOpenPopup: {eventName: ShowNotificationPopup, popupTitleTerm: help_title, popupMessageTerm: help_text}
class ButtonOpenPopup final : public ButtonFacade, public IEventSender {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnButtonClick() override;

  std::string eventName_;
  Term popupTitleTerm_;
  Term popupMessageTerm_;
};

/// Sends "InspectKey" when a key is picked below it.
class OpenKeyInspector final : public SceneComponent,
                               public IEventSender,
                               public SelectObjectEvent<Shared<core::GachaKey>>::IHandler {
 public:
  static constexpr char INSPECT_KEY_EVENT[] = "InspectKey";
  static constexpr DataKey<Shared<core::GachaKey>> KEY{"key"};

  void OnSelected(SelectObjectEvent<Shared<core::GachaKey>>& eventData) override;
};

/// Counts what needs the player's attention, for the `ButtonNotificationDisplay` below it.
///
///     ButtonNotification: {buttonNotificationType: UnitsOfInterest, notificationUpdateInterval: 1}
class ButtonNotification final : public SceneComponent {
 public:
  enum class ButtonNotificationType { AllianceMainMenu, UnitsOfInterest, KeysOfInterest, LoginRewards };
  friend constexpr const char* EnumNames(ButtonNotificationType) {
    return "AllianceMainMenu UnitsOfInterest KeysOfInterest LoginRewards";
  }

  void Describe(Fields& fields) override;

 private:
  void OnEnabled() override;
  void OnDisabled() override { StopAllRoutines(); }
  Routine Refresh(Ref<IObjectDisplay<int>> display);
  int Count() const;

  ButtonNotificationType buttonNotificationType_ = ButtonNotificationType::AllianceMainMenu;
  bool notificationUpdateEnabled_ = true;
  float notificationUpdateInterval_ = 1;
};

/// A badge with a count, which is hidden at 0. Both fields are optional.
///
///     ButtonNotificationDisplay: {number: Count, graphics: Badge}
class ButtonNotificationDisplay final : public BaseObjectDisplay<int> {
 public:
  void Describe(Fields& fields) override;

 private:
  void OnDataChanged() override;

  Ref<Label> number_;
  Ref<SceneObject> graphics_;
};

}  // namespace game
