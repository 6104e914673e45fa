#include "client/menus/notifications/notification_popup_trigger.h"

#include <algorithm>

#include "client/player/data/player_data_service.h"
#include "client/toolkit/popups/popup.h"
#include "engine/assets/codecs.h"

namespace game {

void NotificationPopupTrigger::NotificationData::Describe(Fields& fields) {
  fields.Add("id", NotificationId);
  fields.Add("title", NotificationTitle);
  fields.Add("message", NotificationMessage);
}

void NotificationPopupTrigger::Describe(Fields& fields) {
  fields.Add("eventName", eventName_);
  fields.Add("notifications", notifications_);
}

EventData NotificationPopupTrigger::GetEventData() {
  const NotificationData& pending = *FindPending();
  Services::Get<PlayerDataService>().RemovePendingNotification(pending.NotificationId);
  return std::make_shared<DataChannel>(DataChannel{
      {Popup::TITLE_DATA_KEY, pending.NotificationTitle.Key},
      {Popup::MESSAGE_DATA_KEY, pending.NotificationMessage.Key},
  });
}

const NotificationPopupTrigger::NotificationData* NotificationPopupTrigger::FindPending() const {
  const auto found = std::ranges::find_if(notifications_, [](const NotificationData& notification) {
    return Services::Get<PlayerDataService>().HasPendingNotification(notification.NotificationId);
  });
  return found == notifications_.end() ? nullptr : &*found;
}

}  // namespace game
