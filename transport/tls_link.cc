#include "transport/tls_link.h"

#include <algorithm>
#include <array>
#include <asio/steady_timer.hpp>
#include <asio/write.hpp>
#include <string>
#include <utility>

namespace game {
namespace {

/// How long a closed link may take to deliver what was written to it.
constexpr std::chrono::seconds LINGER_TIME(5);

/// The part of a link that its reads and writes keep alive.
class TlsStream : public std::enable_shared_from_this<TlsStream> {
 public:
  explicit TlsStream(std::unique_ptr<TlsSocket> socket)
      : socket_(std::move(socket)), lingerTimer_(socket_->get_executor()) {}

  void Listen(ILinkListener* listener) {
    listener_ = listener;
    Read();
  }

  void Write(std::string_view bytes) {
    if (!Tcp().is_open()) return;
    queued_ += bytes;
    if (writing_.empty()) WriteQueued();
  }

  size_t Unsent() const { return queued_.size() + writing_.size(); }

  // Closing a socket with unread bytes resets the connection, which can cost the peer our last message. So this only
  // ends our side, and goes on reading until the peer closes theirs.
  void Close() {
    listener_ = nullptr;
    if (!Tcp().is_open()) return;
    isClosing_ = true;
    lingerTimer_.expires_after(LINGER_TIME);
    lingerTimer_.async_wait([self = shared_from_this()](asio::error_code) { self->Abort(); });
    if (writing_.empty()) WriteQueued();
  }

  void Abort() {
    listener_ = nullptr;
    asio::error_code ignored;
    Tcp().close(ignored);
    lingerTimer_.cancel();
  }

  std::string PeerAddress() { return GetPeerAddress(Tcp()); }

 private:
  asio::ip::tcp::socket& Tcp() { return socket_->next_layer(); }

  void Read() {
    socket_->async_read_some(asio::buffer(received_), [self = shared_from_this()](asio::error_code error, size_t size) {
      if (error) return self->Break();
      if (self->listener_) self->listener_->OnBytes({self->received_.data(), size});
      if (self->Tcp().is_open()) self->Read();
    });
  }

  void WriteQueued() {
    std::string().swap(writing_);  // frees the memory of a large message
    writing_.swap(queued_);
    if (writing_.empty()) {
      asio::error_code ignored;
      if (isClosing_) Tcp().shutdown(asio::socket_base::shutdown_send, ignored);
      return;
    }
    asio::async_write(*socket_, asio::buffer(writing_), [self = shared_from_this()](asio::error_code error, size_t) {
      if (error) return self->Break();
      self->WriteQueued();
    });
  }

  void Break() {
    ILinkListener* listener = listener_;
    Abort();
    if (listener) listener->OnClosed();
  }

  std::unique_ptr<TlsSocket> socket_;
  asio::steady_timer lingerTimer_;
  ILinkListener* listener_ = nullptr;
  std::array<char, 16 << 10> received_;
  std::string writing_;
  std::string queued_;
  bool isClosing_ = false;
};

class TlsLink final : public ILink {
 public:
  explicit TlsLink(std::unique_ptr<TlsSocket> socket) : stream_(std::make_shared<TlsStream>(std::move(socket))) {}
  ~TlsLink() override { stream_->Close(); }

  void Listen(ILinkListener* listener) override { stream_->Listen(listener); }
  void Write(std::string_view bytes) override { stream_->Write(bytes); }
  size_t Unsent() const override { return stream_->Unsent(); }
  void Abort() override { stream_->Abort(); }
  std::string PeerAddress() const override { return stream_->PeerAddress(); }

 private:
  std::shared_ptr<TlsStream> stream_;
};

}  // namespace

std::string GetPeerAddress(const asio::ip::tcp::socket& socket) {
  constexpr size_t NETWORK_BYTES = 8;
  asio::error_code ignored;
  const asio::ip::address address = socket.remote_endpoint(ignored).address();
  if (address.is_v4()) return address.to_string();
  if (address.to_v6().is_v4_mapped())
    return asio::ip::make_address_v4(asio::ip::v4_mapped, address.to_v6()).to_string();
  asio::ip::address_v6::bytes_type bytes = address.to_v6().to_bytes();
  std::fill(bytes.begin() + NETWORK_BYTES, bytes.end(), uint8_t{0});
  return asio::ip::address_v6(bytes).to_string() + "/64";
}

std::unique_ptr<ILink> MakeTlsLink(std::unique_ptr<TlsSocket> socket) {
  return std::make_unique<TlsLink>(std::move(socket));
}

}  // namespace game
