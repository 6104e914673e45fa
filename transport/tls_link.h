#pragma once

#include <asio/ip/tcp.hpp>
#include <asio/ssl/context.hpp>
#include <asio/ssl/stream.hpp>
#include <memory>
#include <string>

#include "protocol/link.h"

namespace game {

using TlsSocket = asio::ssl::stream<asio::ip::tcp::socket>;

/// The address of the other end. Of an IPv6 address it is only the network: whoever has one has all addresses in it.
std::string GetPeerAddress(const asio::ip::tcp::socket& socket);

/// A link over a socket whose handshake is done. Use it on the thread that runs the socket's context.
std::unique_ptr<ILink> MakeTlsLink(std::unique_ptr<TlsSocket> socket);

}  // namespace game
