#pragma once

#include <string>
#include <utility>

#include "client/platform/settings/game_setting_base.h"

namespace game {

/// Switches one kind of local notifications. Switching it off cancels all that are scheduled, of any kind.
class NotificationSetting : public GameSettingBase {
 public:
  bool IsOn() const { return CurrentStep() == 1; }

 protected:
  NotificationSetting(std::string typeName, std::string analyticsKey)
      : GameSettingBase(std::move(typeName), std::move(analyticsKey), {"off", "on"}) {}

 private:
  void ApplySetting(int step) override;
};

class NotificationEventsSetting final : public NotificationSetting {
 public:
  NotificationEventsSetting() : NotificationSetting("NotificationEventsSetting", "notifications_events") {}
};

class NotificationKeyForgeSetting final : public NotificationSetting {
 public:
  NotificationKeyForgeSetting() : NotificationSetting("NotificationKeyForgeSetting", "notifications_keys") {}
};

class NotificationLeagueSetting final : public NotificationSetting {
 public:
  NotificationLeagueSetting() : NotificationSetting("NotificationLeagueSetting", "notifications_leagues") {}
};

}  // namespace game
