#include "client/connection/tls_link_opener.h"

#include <netinet/tcp.h>

#include <algorithm>
#include <asio/connect.hpp>
#include <asio/io_context.hpp>
#include <asio/steady_timer.hpp>
#include <exception>
#include <optional>
#include <utility>
#include <vector>

#include "protocol/routing.h"
#include "transport/certificates.h"
#include "transport/tls_link.h"

namespace game {
namespace {

using asio::ip::tcp;

/// How long the server's machine may leave something that was sent without any sign that it has arrived.
constexpr unsigned MAX_SILENCE_MS = 20'000;
/// How long an address may take to answer if there is another to try. Some networks drop all IPv6 without a word.
constexpr std::chrono::seconds MAX_WAIT_FOR_ADDRESS(5);

/// Resolves, connects and shakes hands. Its handlers hold it weakly, so dropping it closes the socket.
class TlsAttempt final : public LinkAttempt, public std::enable_shared_from_this<TlsAttempt> {
 public:
  TlsAttempt(asio::io_context& context, asio::ssl::context& tls)
      : resolver_(context),
        addressTimer_(context),
        socket_(std::make_shared<std::unique_ptr<TlsSocket>>(std::make_unique<TlsSocket>(context, tls))) {}
  ~TlsAttempt() {
    asio::error_code ignored;
    if (*socket_) Socket().next_layer().close(ignored);
  }

  /// `lookUp` is held until the system has looked up the host's name.
  void Start(const std::string& host, uint16_t port, std::shared_ptr<void> lookUp) {
    host_ = host;
    resolver_.async_resolve(host, std::to_string(port), tcp::resolver::numeric_service,
                            [weak = weak_from_this(), lookUp = std::move(lookUp)](asio::error_code error,
                                                                                  tcp::resolver::results_type results) {
                              if (const auto self = weak.lock()) self->OnResolved(error, results);
                            });
  }

 private:
  TlsSocket& Socket() { return **socket_; }

  void OnResolved(asio::error_code error, const tcp::resolver::results_type& results) {
    if (error) return Fail(Result::Failed, error);
    endpoints_.assign(results.begin(), results.end());
    // The other family is tried too, because many networks can't reach a host's IPv6 address.
    const bool prefersIpv6 = host_ != "localhost";
    std::stable_partition(endpoints_.begin(), endpoints_.end(),
                          [&](const tcp::endpoint& endpoint) { return endpoint.address().is_v6() == prefersIpv6; });
    ConnectTo(0);
  }

  void ConnectTo(size_t index) {
    Trace(endpoints_[index].address().is_v6() ? "Using ipv6 for the connection" : "Using ipv4 for the connection");
    connectingTo_ = index;
    if (index + 1 < endpoints_.size()) GiveUpLater(index);
    Socket().next_layer().async_connect(endpoints_[index], [weak = weak_from_this(), index](asio::error_code error) {
      const auto self = weak.lock();
      if (!self) return;
      self->connectingTo_.reset();
      error ? self->OnConnectFailed(index, error) : self->ShakeHands();
    });
  }

  /// Closing the socket ends the attempt with an error, and that leads to the next address.
  void GiveUpLater(size_t index) {
    addressTimer_.expires_after(MAX_WAIT_FOR_ADDRESS);
    addressTimer_.async_wait([weak = weak_from_this(), index](asio::error_code) {
      const auto self = weak.lock();
      asio::error_code ignored;
      if (self && self->connectingTo_ == index) self->Socket().next_layer().close(ignored);
    });
  }

  void OnConnectFailed(size_t index, asio::error_code error) {
    asio::error_code ignored;
    Socket().next_layer().close(ignored);
    wasRefused_ |= error == asio::error::connection_refused;
    if (index + 1 < endpoints_.size()) return ConnectTo(index + 1);
    if (wasRefused_) return Fail(Result::Refused, asio::error::connection_refused);
    Fail(error == asio::error::network_unreachable ? Result::NetworkUnreachable : Result::Failed, error);
  }

  void ShakeHands() {
    Trace("Connection callback received.");
    asio::error_code ignored;
    Socket().next_layer().set_option(tcp::no_delay(true), ignored);
    Socket().next_layer().set_option(asio::socket_base::linger(true, 0), ignored);
    // When a phone changes networks, nothing may tell that the old way has gone. The link would look open for a quarter
    // of an hour, and the player would wait in vain.
    setsockopt(Socket().next_layer().native_handle(), IPPROTO_TCP, TCP_USER_TIMEOUT, &MAX_SILENCE_MS,
               sizeof MAX_SILENCE_MS);
    SetServerName(Socket().native_handle(), std::string(SERVER_CERTIFICATE_NAME));
    Trace("Begining ssl auth...");
    // The handshake uses the socket until this handler has run, even if the attempt is dropped before.
    Socket().async_handshake(TlsSocket::client, [weak = weak_from_this(), socket = socket_](asio::error_code error) {
      if (const auto self = weak.lock()) self->OnHandshake(error);
    });
  }

  void OnHandshake(asio::error_code error) {
    Trace("SSL Auth callback received.");
    if (error) {
      return Fail(HasRejectedPeer(Socket().native_handle()) ? Result::WrongServerKey : Result::HandshakeFailed, error);
    }
    Trace("Auth procedure ended.");
    Link = MakeTlsLink(std::move(*socket_));
    Outcome = Result::Opened;
  }

  void Fail(Result result, asio::error_code error) {
    Outcome = result;
    ErrorText = error.message();
  }

  tcp::resolver resolver_;
  asio::steady_timer addressTimer_;
  std::shared_ptr<std::unique_ptr<TlsSocket>> socket_;
  std::string host_;
  std::vector<tcp::endpoint> endpoints_;
  std::optional<size_t> connectingTo_;
  bool wasRefused_ = false;
};

class TlsLinkOpener final : public ILinkOpener {
 public:
  explicit TlsLinkOpener(ClientSettings settings) : settings_(std::move(settings)) {}
  ~TlsLinkOpener() override {
    // Destroying the context would wait for a name look-up that hangs, and the closed game with it.
    if (lookUp_.use_count() > 1) static_cast<void>(context_.release());
  }

  std::shared_ptr<LinkAttempt> Open(const std::string& host, uint16_t port) override {
    try {
      const auto attempt = std::make_shared<TlsAttempt>(*context_, Tls());
      attempt->Start(host, port, lookUp_);
      return attempt;
    } catch (const std::exception& error) {
      const auto failed = std::make_shared<LinkAttempt>();
      failed->Outcome = LinkAttempt::Result::Failed;
      failed->ErrorText = std::string("BeginAuthenticateAsClient error: ") + error.what();
      return failed;
    }
  }

  void Update() override {
    context_->restart();
    // The limit keeps a server that never stops sending from freezing the frame.
    for (int i = 0; i < MAX_HANDLERS_PER_UPDATE && context_->poll_one() > 0;) ++i;
  }

 private:
  static constexpr int MAX_HANDLERS_PER_UPDATE = 1000;

  /// Throws if the certificates are unusable.
  asio::ssl::context& Tls() {
    if (!tls_) {
      asio::ssl::context tls(asio::ssl::context::tls_client);
      SetUpTls(tls.native_handle(), settings_.ClientCertificate, settings_.ServerCertificate);
      tls_.emplace(std::move(tls));
    }
    return *tls_;
  }

  ClientSettings settings_;
  std::optional<asio::ssl::context> tls_;
  std::unique_ptr<asio::io_context> context_ = std::make_unique<asio::io_context>();
  std::shared_ptr<void> lookUp_ = std::make_shared<char>();  // shared with each name look-up that is under way
};

}  // namespace

std::shared_ptr<ILinkOpener> MakeTlsLinkOpener(const ClientSettings& settings) {
  return std::make_shared<TlsLinkOpener>(settings);
}

}  // namespace game
