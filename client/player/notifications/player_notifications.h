#pragma once

#include <string>
#include <string_view>

#include "client/player/data/player_account.h"

namespace game {

/// The local notifications that are scheduled and weren't handled yet.
class PlayerNotifications {
 public:
  explicit PlayerNotifications(PlayerAccount* account) : account_(account) {}

  bool HasPendingNotification(std::string_view id) const;
  void AddPendingNotification(const std::string& id);
  void RemovePendingNotification(std::string_view id);

 private:
  PlayerAccount* account_;
};

}  // namespace game
