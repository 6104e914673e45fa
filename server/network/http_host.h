#pragma once

#include <functional>
#include <optional>
#include <string>

#include "server/content_host.h"
#include "server/network/listener.h"

namespace game::server {

/// Somebody asks for a player's public profile.
struct ProfileRequest {
  std::string Address;  // theirs
  std::string PlayerId;
  /// Call it on the listener's thread, with nullopt for "not found". It does nothing once the client is gone.
  std::function<void(std::optional<std::string> profile)> Answer;
};

/// A listener's handler that answers one HTTP request, from the content or with a player's profile. The content must
/// outlive the sockets.
Listener::Handler AcceptHttp(const ContentHost& content, std::function<void(ProfileRequest)> askForProfile);

}  // namespace game::server
