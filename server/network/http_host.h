#pragma once

#include "server/content_host.h"
#include "server/network/listener.h"

namespace game::server {

/// A listener's handler that answers one HTTP request from the content. The content must outlive the sockets.
Listener::Handler AcceptHttp(const ContentHost& content);

}  // namespace game::server
