#include "server/network/listener.h"

#include <algorithm>
#include <utility>

#include "base/log.h"

namespace game::server {
namespace {

constexpr size_t MAX_GUESTS = 1024;

asio::ip::tcp::acceptor Listen(asio::io_context& context, const asio::ip::tcp::endpoint& endpoint,
                               uint16_t preferredPort) {
  if (endpoint.port() == 0 && preferredPort != 0) {
    try {
      return {context, {endpoint.address(), preferredPort}};
    } catch (const asio::system_error&) {
      Log::Info("[Listener] Port {} is taken by now.", preferredPort);
    }
  }
  return {context, endpoint};
}

void CloseGuest(Listener::Guest& guest) {
  asio::error_code ignored;
  guest.Socket->close(ignored);
}

}  // namespace

Listener::Listener(asio::io_context& context, const asio::ip::tcp::endpoint& endpoint, uint16_t preferredPort)
    : acceptor_(Listen(context, endpoint, preferredPort)),
      port_(acceptor_.local_endpoint().port()),
      deadlineTimer_(context),
      retryTimer_(context) {}

void Listener::Start(Handler handler) {
  handler_ = std::move(handler);
  AcceptNext();
  CheckDeadlines();
}

void Listener::AcceptNext() {
  acceptor_.async_accept([this](asio::error_code error, asio::ip::tcp::socket socket) {
    if (!error) {
      AcceptNext();
      return Admit(std::move(socket));
    }
    // Most likely the process is out of file descriptors, so trying again at once would only spin.
    Log::Warning("[Listener] Accepting on port {} failed: {}", port_, error.message());
    retryTimer_.expires_after(std::chrono::milliseconds(100));
    retryTimer_.async_wait([this](asio::error_code) { AcceptNext(); });
  });
}

void Listener::Admit(asio::ip::tcp::socket socket) {
  std::erase_if(guests_, [](const std::weak_ptr<Guest>& guest) { return guest.expired(); });
  if (guests_.size() >= MAX_GUESTS) {
    const auto first = std::ranges::min_element(guests_, {}, [](const auto& guest) { return guest.lock()->Deadline; });
    CloseGuest(*first->lock());
    guests_.erase(first);
  }
  asio::error_code ignored;
  socket.set_option(asio::ip::tcp::no_delay(true), ignored);
  guests_.push_back(handler_(std::move(socket)));
}

void Listener::CheckDeadlines() {
  for (const std::weak_ptr<Guest>& weak : guests_) {
    const std::shared_ptr<Guest> guest = weak.lock();
    if (guest && guest->Deadline <= std::chrono::steady_clock::now()) CloseGuest(*guest);
  }
  deadlineTimer_.expires_after(std::chrono::seconds(1));
  deadlineTimer_.async_wait([this](asio::error_code) { CheckDeadlines(); });
}

}  // namespace game::server
