// Real sockets to a server on the loopback address, run by the thread that waits for them.
#pragma once

#include <asio/io_context.hpp>
#include <chrono>
#include <functional>
#include <memory>
#include <utility>

#include "protocol/client_settings.h"
#include "server/network/keys.h"
#include "tests/server/test_client.h"
#include "transport/certificates.h"
#include "transport/tls_link.h"

namespace game::server {

/// It must outlive its links.
class TlsNetwork {
 public:
  explicit TlsNetwork(const ClientSettings& settings) : tls_(asio::ssl::context::tls_client) {
    SetUpTls(tls_.native_handle(), settings.ClientCertificate, settings.ServerCertificate);
  }

  /// `from` is an address of this machine.
  asio::ip::tcp::socket OpenSocket(uint16_t port, const char* from = "127.0.0.1") {
    asio::ip::tcp::socket socket(context_, {asio::ip::make_address(from), 0});
    socket.connect({asio::ip::address_v4::loopback(), port});
    socket.set_option(asio::ip::tcp::no_delay(true));
    return socket;
  }

  /// Throws if the connection or the handshake fails.
  std::unique_ptr<ILink> Connect(uint16_t port, const char* from = "127.0.0.1") { return Connect(port, tls_, from); }
  std::unique_ptr<ILink> Connect(uint16_t port, asio::ssl::context& tls, const char* from = "127.0.0.1") {
    auto socket = std::make_unique<TlsSocket>(OpenSocket(port, from), tls);
    socket->handshake(TlsSocket::client);
    return MakeTlsLink(std::move(socket));
  }

  /// The limit only keeps a failing test from hanging.
  bool RunUntil(const std::function<bool()>& isDone, std::chrono::milliseconds limit = std::chrono::minutes(1)) {
    const auto end = std::chrono::steady_clock::now() + limit;
    while (!isDone()) {
      if (std::chrono::steady_clock::now() >= end) return false;
      context_.restart();
      context_.run_one_for(std::chrono::milliseconds(10));
    }
    return true;
  }
  TestClient::Wait Waiter() {
    return [this](const std::function<bool()>& isDone) { return RunUntil(isDone); };
  }

 private:
  asio::ssl::context tls_;
  asio::io_context context_;
};

}  // namespace game::server
