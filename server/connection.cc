/*
 * Cuts the bytes of a link into messages and passes them to the pool's handler, except for pings.
 * Messages may stay in `reader_` while the connection is paused, over its rate, or at an address
 * that has used up its share of work; new bytes, `Resume` or `Tick` take them up again. A closed
 * connection has no link, but remains in the pool's list until the pool removes it.
 */
#include "server/connection.h"

#include <algorithm>
#include <utility>

#include "base/log.h"
#include "base/scope_exit.h"
#include "schemas/protocol/connection.pb.h"
#include "server/connection_pool.h"
#include "server/messages.h"

namespace game::server {
namespace {

/// Every connection may buffer this many bytes outside the pool's budget.
constexpr size_t SMALL_BUFFER = 16 << 10;

}  // namespace

Connection::Connection(ConnectionPool* pool, std::unique_ptr<ILink> link)
    : pool_(pool),
      link_(std::move(link)),
      peerAddress_(link_->PeerAddress()),
      openedAt_(pool->clock_()),
      lastMessageAt_(openedAt_) {
  // The link calls back through this pointer, so a connection mustn't move in memory.
  link_->Listen(this);
}

void Connection::Send(msgtypes::MsgType type, const google::protobuf::Message& body) {
  SendFrames(ToFrame(type, body));
}

void Connection::SendFrames(std::string_view frames) {
  if (!IsOpen()) return;
  // Counts only what was unsent before this call, so one large message may exceed the limit, but
  // the next one then fails.
  if (link_->Unsent() > pool_->limits_.MaxUnsent + extraUnsent_) return Drop("it doesn't read");
  link_->Write(frames);
}

void Connection::Pause(size_t messageSize) { pausedSize_ = messageSize; }

void Connection::Resume() {
  pausedSize_.reset();
  lastMessageAt_ = pool_->clock_();  // the silence was ours
  HandleMessages();
}

void Connection::Close() {
  link_.reset();
  reader_.Clear();
  pausedSize_.reset();
  UpdateBuffered();
}

void Connection::Drop(std::string_view reason) {
  if (!IsOpen()) return;
  Log::Warning("[Connection] Dropping {}: {}", peerAddress_, reason);
  // Must come before `Close`, which would still send what was written.
  link_->Abort();
  Close();
}

void Connection::OnBytes(std::string_view bytes) {
  lastMessageAt_ = pool_->clock_();  // on a weak network, the record of a long battle takes minutes to arrive
  reader_.Append(bytes);
  HandleMessages();
  // Read after handling, since a message may just have logged the client in.
  const size_t maxSize = isLoggedIn_ ? pool_->limits_.MaxMessageSize : pool_->limits_.MaxLoginSize;
  if (reader_.Buffered() > maxSize + SMALL_BUFFER) Drop("it sends too fast");
  pool_->EnforceBudget();
}

void Connection::Tick(UtcTime now) {
  if (!isLoggedIn_ && now - openedAt_ >= pool_->limits_.LoginTimeout) return Drop("it didn't log in");
  if (!pausedSize_ && now - lastMessageAt_ >= pool_->limits_.IdleTimeout) return Drop("it is silent");
  if (reader_.Buffered() > 0) HandleMessages();
}

void Connection::HandleMessages() {
  const ConnectionLimits& limits = pool_->limits_;
  const auto interval = UtcTime::duration(std::chrono::seconds(1)) / limits.MessagesPerSecond;
  const UtcTime now = pool_->clock_();
  // Caps the credit saved up in silence. At 10 messages per second and a burst of 20, the clock
  // starts at most 2 seconds back: 20 messages pass at once, then one every 100 ms.
  rateClock_ = std::max(rateClock_, now - interval * limits.MessageBurst);
  try {
    while (IsOpen() && !pausedSize_ && rateClock_ < now && pool_->MayWorkFor(peerAddress_)) {
      std::optional<std::string> payload = reader_.Next(isLoggedIn_ ? limits.MaxMessageSize : limits.MaxLoginSize);
      if (!payload) break;
      rateClock_ += interval;
      lastMessageAt_ = now;
      // Counts the time even if `Handle` throws.
      const ScopeExit count([&, start = pool_->clock_()] { pool_->CountWork(peerAddress_, start); });
      Handle(std::move(*payload));
    }
  } catch (const std::exception& error) {
    Drop(error.what());
  }
  UpdateBuffered();
}

void Connection::Handle(std::string payload) {
  std::optional<ClientMessage> message = ClientMessage::Deserialize(std::move(payload));
  Require(message.has_value(), "The payload has no id and type");
  if (message->Type != msgtypes::Ping) return pool_->handler_->OnMessage(*this, std::move(*message));
  Require(message->Body.size() <= SMALL_BUFFER, "The ping is too large");
  dtos::listener::Pong pong;
  pong.set_id(ParseUntrusted<dtos::listener::Ping>(message->Body).id());
  Send(msgtypes::Pong, pong);
}

void Connection::UpdateBuffered() {
  size_t size = reader_.Buffered() + pausedSize_.value_or(0);
  if (size <= SMALL_BUFFER) size = 0;
  // Numbered only when it becomes large, so a buffer that grows further keeps its age.
  if (size > 0 && buffered_ == 0) bufferNumber_ = ++pool_->largeBufferCount_;
  // Keeps the pool's total equal to the sum of its connections' shares.
  pool_->buffered_ = pool_->buffered_ - buffered_ + size;
  buffered_ = size;
}

}  // namespace game::server
