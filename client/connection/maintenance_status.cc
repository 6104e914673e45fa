#include "client/connection/maintenance_status.h"

#include "base/log.h"
#include "client/connection/network_connection.h"
#include "engine/core/clock.h"
#include "schemas/protocol/account.pb.h"

namespace game {

MaintenanceStatus::MaintenanceStatus(NetworkConnection& connection) {
  connection.Subscribe<&MaintenanceStatus::OnNotification>(msgtypes::Notification, this);
  // Nobody can log in during maintenance, and a notice that still holds comes again after the login.
  connection.Subscribe(msgtypes::LoggedIn, this, [this](IncomingMessage) { currentStatus_ = Status::None; });
}

void MaintenanceStatus::OnNotification(const NetworkMessage& message) {
  using dtos::account::Notification;
  switch (message.As<Notification>().type()) {
    case Notification::NOTIFICATION_MAINTENANCE_5_MIN:
      return Announce(Status::FeatureRestrictions, 5);
    case Notification::NOTIFICATION_MAINTENANCE_15_MIN:
      return Announce(Status::Scheduled, 15);
    case Notification::NOTIFICATION_MAINTENANCE_30_MIN:
      return Announce(Status::Scheduled, 30);
    case Notification::NOTIFICATION_MAINTENANCE_60_MIN:
      return Announce(Status::Scheduled, 60);
    default:
      return;
  }
}

void MaintenanceStatus::Announce(Status status, int minutes) {
  currentStatus_ = status;
  maintenanceStartTime_ = Time().UtcNow() + std::chrono::minutes(minutes);
  Log::Info("[MaintenanceStatus] Received a server notification for maintenace in {} minutes", minutes);
  MaintenanceStatusChanged.Raise(*this);
}

}  // namespace game
