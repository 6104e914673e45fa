#include "server/network/listener.h"

#include <netinet/tcp.h>

#include <algorithm>
#include <utility>

#include "base/log.h"
#include "server/greedy_address.h"
#include "transport/tls_link.h"

namespace game::server {
namespace {

constexpr size_t MAX_GUESTS = 1024;
constexpr std::chrono::seconds MAX_SILENCE(15);
/// How long a client's machine may leave something that was sent without any sign that it has arrived. The relay sends
/// all the time, so it soon knows who is gone, and can tell the opponent.
constexpr unsigned MAX_UNCONFIRMED_MS = 20'000;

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
      silenceTimer_(context),
      retryTimer_(context) {}

void Listener::Start(Handler handler) {
  handler_ = std::move(handler);
  AcceptNext();
  CloseSilentGuests();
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
  if (guests_.size() >= MAX_GUESTS) MakeRoom();
  asio::error_code ignored;
  socket.set_option(asio::ip::tcp::no_delay(true), ignored);
  setsockopt(socket.native_handle(), IPPROTO_TCP, TCP_USER_TIMEOUT, &MAX_UNCONFIRMED_MS, sizeof MAX_UNCONFIRMED_MS);
  std::string address = GetPeerAddress(socket);
  const std::shared_ptr<Guest> guest = handler_(std::move(socket));
  guest->Address = std::move(address);
  guests_.push_back(guest);
}

/// Closes the guest that has made no progress for the longest time.
void Listener::MakeRoom() {
  std::vector<std::shared_ptr<Guest>> guests;
  for (const std::weak_ptr<Guest>& guest : guests_) guests.push_back(guest.lock());
  const auto greedy = FindGreedyAddress(guests, MAX_GUESTS, &Guest::Address, [](const auto&) { return 1u; });
  const auto first = std::ranges::min_element(guests, {}, [&](const std::shared_ptr<Guest>& guest) {
    return std::pair(greedy && guest->Address != *greedy, guest->LastProgress);
  });
  CloseGuest(**first);
  guests_.erase(guests_.begin() + (first - guests.begin()));
}

void Listener::CloseSilentGuests() {
  for (const std::weak_ptr<Guest>& weak : guests_) {
    const std::shared_ptr<Guest> guest = weak.lock();
    if (guest && Clock::now() - guest->LastProgress >= MAX_SILENCE) CloseGuest(*guest);
  }
  silenceTimer_.expires_after(std::chrono::seconds(1));
  silenceTimer_.async_wait([this](asio::error_code) { CloseSilentGuests(); });
}

}  // namespace game::server
