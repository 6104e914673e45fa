#include "client/player/notifications/player_notifications.h"

#include <algorithm>

namespace game {

bool PlayerNotifications::HasPendingNotification(std::string_view id) const {
  return std::ranges::count(account_->Data().Stored().pendingnotifications(), id) > 0;
}

void PlayerNotifications::AddPendingNotification(const std::string& id) {
  if (HasPendingNotification(id)) return;
  account_->Data().Stored().add_pendingnotifications(id);
  account_->SaveLocalPlayerData();
}

void PlayerNotifications::RemovePendingNotification(std::string_view id) {
  auto& pending = *account_->Data().Stored().mutable_pendingnotifications();
  const auto found = std::ranges::find(pending, id);
  if (found == pending.end()) return;
  pending.erase(found);
  account_->SaveLocalPlayerData();
}

}  // namespace game
