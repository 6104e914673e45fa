#pragma once

#include <asio/io_context.hpp>
#include <asio/ip/tcp.hpp>
#include <asio/steady_timer.hpp>
#include <chrono>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace game::server {

/// Accepts TCP connections on a port, and limits how many TLS handshakes or HTTP exchanges it has, and how long they
/// may stand still.
class Listener {
 public:
  using Clock = std::chrono::steady_clock;

  /// A socket in a handshake or an HTTP exchange. The listener closes it if it makes no progress, or earlier if there
  /// are too many. It stops watching when the guest is destroyed.
  struct Guest {
    asio::ip::tcp::socket* Socket = nullptr;
    Clock::time_point LastProgress = Clock::now();
    std::string Address = {};  // set by the listener
  };
  /// Starts the work on a new socket. The guest that it returns must be kept alive by that work.
  using Handler = std::function<std::shared_ptr<Guest>(asio::ip::tcp::socket)>;

  /// Throws if the port is taken. Port 0 picks a free one, which is the preferred one if possible.
  Listener(asio::io_context& context, const asio::ip::tcp::endpoint& endpoint, uint16_t preferredPort = 0);

  uint16_t Port() const { return port_; }
  void Start(Handler handler);

 private:
  void AcceptNext();
  void Admit(asio::ip::tcp::socket socket);
  void MakeRoom();
  void CloseSilentGuests();

  asio::ip::tcp::acceptor acceptor_;
  uint16_t port_;
  asio::steady_timer silenceTimer_;
  asio::steady_timer retryTimer_;
  Handler handler_;
  std::vector<std::weak_ptr<Guest>> guests_;
};

}  // namespace game::server
