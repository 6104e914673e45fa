#include "client/platform/settings/notification_settings.h"

#include "client/platform/notifications/notification_service.h"

namespace game {

void NotificationSetting::ApplySetting(int step) {
  if (step == 0) NotificationService::CancelAllLocalNotifications();
}

}  // namespace game
