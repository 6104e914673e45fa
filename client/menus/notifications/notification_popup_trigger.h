#pragma once

#include <string>
#include <vector>

#include "client/toolkit/popups/popup_trigger.h"
#include "engine/localization/term.h"

namespace game {

/// Opens a popup for a notice that another part of the game has left for the player
/// (`PlayerDataService::AddPendingNotification`). Each is shown once.
///
///     NotificationPopupTrigger:
///       eventName: ShowNotificationPopup
///       notifications: [{id: tutorialMigration, title: tutorial_migration_title, message: tutorial_migration_message}]
class NotificationPopupTrigger final : public PopupTrigger {
 public:
  struct NotificationData {
    void Describe(Fields& fields);

    std::string NotificationId;
    Term NotificationTitle;
    Term NotificationMessage;
  };

  void Describe(Fields& fields) override;

 private:
  std::string EventName() const override { return eventName_; }
  EventData GetEventData() override;
  bool IsValid() const override { return PopupTrigger::IsValid() && FindPending(); }
  const NotificationData* FindPending() const;

  std::string eventName_;
  std::vector<NotificationData> notifications_;
};

}  // namespace game
