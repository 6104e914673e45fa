#pragma once

#include "base/utc_time.h"
#include "engine/core/signal.h"

namespace game {

class NetworkConnection;
class NetworkMessage;

/// Follows the server's announcements of maintenance. The last one holds until the next login.
class MaintenanceStatus final : public Object {
 public:
  enum class Status {
    None,
    Scheduled,
    FeatureRestrictions,  // it starts within five minutes, so no battle may begin
  };

  explicit MaintenanceStatus(NetworkConnection& connection);

  Status CurrentStatus() const { return currentStatus_; }
  UtcTime MaintenanceStartTime() const { return maintenanceStartTime_; }

  Signal<const MaintenanceStatus&> MaintenanceStatusChanged;

 private:
  void OnNotification(const NetworkMessage& message);
  void Announce(Status status, int minutes);

  Status currentStatus_ = Status::None;
  UtcTime maintenanceStartTime_;
};

}  // namespace game
