#pragma once

#include "client/flow/screen_parts.h"
#include "client/toolkit/displays/select_object_event.h"
#include "client/toolkit/object_display.h"

namespace game {

class Label;
namespace core {
class GachaKey;
}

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
