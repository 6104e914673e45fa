#pragma once

#include <concepts>
#include <map>

#include "engine/core/signal.h"
#include "protocol/network_message.h"
#include "protocol/network_message_channel.h"
#include "protocol/received.h"

namespace game {

/// A received message on its way to a handler. It converts to whichever form the handler takes: the body,
/// `Received<Body>`, or the whole `NetworkMessage`. The wrong type of body throws.
class IncomingMessage {
 public:
  explicit IncomingMessage(const NetworkMessage& message) : message_(message) {}

  operator const NetworkMessage&() const { return message_; }
  template <std::derived_from<google::protobuf::Message> Body>
  operator const Body&() const {
    return message_.As<Body>();
  }
  template <class Body>
  operator Received<Body>() const {
    return {message_.As<Body>(), message_.msgReceived};
  }

 private:
  const NetworkMessage& message_;
};

/// A `NetworkMessageChannel` with a `Signal` for each kind of message, so that subscriptions end with their owner.
class MessageSignals {
 public:
  explicit MessageSignals(bool queueMessages) : channel_(queueMessages) {}

  /// Call `Listen` after subscribing to it.
  Signal<IncomingMessage>& Of(msgtypes::MsgType kind) { return relays_[kind].Arrived; }
  /// Delivers the queued messages of that kind, or drops them, and passes on all later ones.
  void Listen(msgtypes::MsgType kind, bool ignoreQueue);
  void UnsubscribeAll(const Object* owner);

  /// An exception from a handler is logged, and the other handlers are still called.
  void Publish(NetworkMessage message);
  void ClearQueue() { channel_.ClearQueue(); }

 private:
  struct KindRelay {
    void Forward(const NetworkMessage& message);

    Signal<IncomingMessage> Arrived;
    bool IsListening = false;
  };

  NetworkMessageChannel channel_;
  std::map<msgtypes::MsgType, KindRelay> relays_;  // never erased, because the channel may be calling one
};

}  // namespace game
