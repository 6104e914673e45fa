#pragma once

#include <asio/ip/tcp.hpp>
#include <asio/ssl/context.hpp>
#include <asio/ssl/stream.hpp>
#include <functional>
#include <memory>

#include "protocol/link.h"
#include "server/network/listener.h"

namespace game::server {

using TlsSocket = asio::ssl::stream<asio::ip::tcp::socket>;

/// A link over a socket whose handshake is done. Use it on the thread that runs the socket's context.
std::unique_ptr<ILink> MakeTlsLink(std::unique_ptr<TlsSocket> socket);

/// A listener's handler that does the server's side of the handshake, and passes on the links that succeed.
Listener::Handler AcceptTls(asio::ssl::context& tls, std::function<void(std::unique_ptr<ILink>)> accept);

}  // namespace game::server
