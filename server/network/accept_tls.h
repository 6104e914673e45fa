#pragma once

#include <asio/ssl/context.hpp>
#include <functional>
#include <memory>

#include "protocol/link.h"
#include "server/network/listener.h"

namespace game::server {

/// A listener's handler that does the server's side of the handshake, and passes on the links that succeed.
Listener::Handler AcceptTls(asio::ssl::context& tls, std::function<void(std::unique_ptr<ILink>)> accept);

}  // namespace game::server
