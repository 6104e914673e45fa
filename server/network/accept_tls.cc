/*
 * Wraps each new socket in a TLS stream and runs the server's handshake on it. Success hands the
 * stream on as a link, while failure just drops it.
 */
#include "server/network/accept_tls.h"

#include <utility>

#include "transport/tls_link.h"

namespace game::server {
namespace {

struct Handshake : Listener::Guest {
  std::unique_ptr<TlsSocket> Tls;
};

}  // namespace

Listener::Handler AcceptTls(asio::ssl::context& tls, std::function<void(std::unique_ptr<ILink>)> accept) {
  return [&tls, accept = std::move(accept)](asio::ip::tcp::socket socket) {
    const auto handshake = std::make_shared<Handshake>();
    handshake->Tls = std::make_unique<TlsSocket>(std::move(socket), tls);
    handshake->Socket = &handshake->Tls->next_layer();
    // The completion handler's copy of the pointer keeps the guest alive until the handshake ends.
    handshake->Tls->async_handshake(TlsSocket::server, [handshake, accept](asio::error_code error) {
      if (!error) accept(MakeTlsLink(std::move(handshake->Tls)));
    });
    return handshake;
  };
}

}  // namespace game::server
