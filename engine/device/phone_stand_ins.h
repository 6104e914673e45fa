#pragma once

#include <map>
#include <string>

#include "engine/device/phone_services.h"
#include "engine/device/stand_in.h"

namespace game {

class SystemStandIn final : public ISystem, public StandIn {
 public:
  Reachability InternetReachability() const override { return Network; }
  float BatteryLevel() const override { return Battery; }
  bool IsPowerSaving() const override { return PowerSaving; }
  void SetKeepAwake(bool keepAwake) override;
  bool OpenLink(const std::string& url) override;
  bool Share(const std::string& caption, const std::string& message) override;
  void RequestPermission(const std::string& permission, std::function<void(bool)> answer) override;

  bool WantsToStayAwake() const { return wantsToStayAwake_; }

  // A desktop always counts as connected, because the server may run on the same machine.
  Reachability Network = Reachability::ViaLocalNetwork;
  float Battery = 1;
  bool PowerSaving = false;

 private:
  bool wantsToStayAwake_ = false;
};

class HapticsStandIn final : public IHaptics, public StandIn {
 public:
  void Impact(HapticFeedbackKind kind) override;
};

class NotificationsStandIn final : public INotifications, public StandIn {
 public:
  /// Phones have such a limit too.
  static constexpr size_t MAX_SCHEDULED = 64;

  struct Notification {
    std::string Title;
    std::string Body;
    int Seconds = 0;  // from when it was scheduled
  };

  int Schedule(const std::string& title, const std::string& body, int seconds) override;
  void Cancel(int id) override;
  void CancelAll() override;
  void LoadLaunchId() override;

  /// By id.
  const std::map<int, Notification>& Scheduled() const { return scheduled_; }
  /// Acts as if the player had tapped a scheduled notification.
  void Open(int id);

  int LaunchId = NO_ID;

 private:
  std::map<int, Notification> scheduled_;
  int lastId_ = 0;
};

}  // namespace game
