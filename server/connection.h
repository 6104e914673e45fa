#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "base/utc_time.h"
#include "protocol/frames.h"
#include "protocol/link.h"
#include "protocol/network_message.h"

namespace game::server {

class ConnectionPool;

/// One client of the game server or the relay. It turns the link's bytes into messages within the pool's limits, and
/// answers pings. Once it is closed, its methods do nothing.
class Connection final : private ILinkListener {
 public:
  Connection(ConnectionPool* pool, std::unique_ptr<ILink> link);

  bool IsOpen() const { return link_ != nullptr; }
  const std::string& PeerAddress() const { return peerAddress_; }
  UtcTime OpenedAt() const { return openedAt_; }

  void Send(msgtypes::MsgType type, const google::protobuf::Message& body);
  /// Drops the connection instead if the client doesn't read what it was sent.
  void SendFrames(std::string_view frames);
  /// Raises the limit on unsent bytes, to make room for one large message.
  void AllowUnsent(size_t bytes) { extraUnsent_ = bytes; }

  /// Lifts the limits on time and size that apply before a login.
  void MarkLoggedIn() { isLoggedIn_ = true; }
  /// Holds back further messages until `Resume`. The current one still counts as buffered meanwhile.
  void Pause(size_t messageSize);
  void Resume();

  /// Closes after sending what was written.
  void Close();
  /// Closes at once, and logs why.
  void Drop(std::string_view reason);

 private:
  friend class ConnectionPool;

  void OnBytes(std::string_view bytes) override;
  void OnClosed() override { Close(); }

  /// Enforces the timeouts, and continues with messages that had to wait.
  void Tick(UtcTime now);
  void HandleMessages();
  void Handle(std::string payload);
  /// Tells the pool how much of its memory budget this connection uses.
  void UpdateBuffered();

  ConnectionPool* pool_;
  std::unique_ptr<ILink> link_;
  std::string peerAddress_;
  FrameReader reader_;
  bool isLoggedIn_ = false;
  std::optional<size_t> pausedSize_;
  size_t extraUnsent_ = 0;
  UtcTime openedAt_;
  UtcTime lastMessageAt_;
  UtcTime rateClock_;    // moves on by one interval for each message; messages wait while it is ahead of the real time
  size_t buffered_ = 0;  // this connection's share of the pool's budget; 0 for a small buffer
  uint64_t bufferNumber_ = 0;  // given when the buffer becomes large; the pool drops the lowest number first
};

}  // namespace game::server
