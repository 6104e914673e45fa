#pragma once

#include <deque>
#include <optional>
#include <unordered_map>

#include "base/event.h"
#include "protocol/network_message.h"

namespace game {

/// Dispatches received messages to subscribers by type. With the queue enabled, a message that has no subscriber is
/// kept until one subscribes.
class NetworkMessageChannel {
 public:
  explicit NetworkMessageChannel(bool enableQueue) : isQueueing_(enableQueue) {}

  /// Subscribes the method to a message type, and immediately delivers any queued messages; `ignoreQueue` drops them
  /// instead. A subscriber that unsubscribes during delivery may still be called, and must stay alive until delivery
  /// ends.
  /// `channel.Subscribe<&Store::OnOffer>(msgtypes::UnitOffer, this)`
  template <auto Method, class Object>
  void Subscribe(msgtypes::MsgType msgType, Object* object, bool ignoreQueue = false) {
    callbacks_[msgType].template Add<Method>(object);
    if (ignoreQueue) messageQueue_.erase(msgType);
    // Take one message at a time, because the handler may change the queue.
    while (const std::optional<NetworkMessage> message = TakeOldest(msgType)) (object->*Method)(*message);
  }

  /// Removes the most recent subscription of this object and method.
  template <auto Method, class Object>
  void Unsubscribe(msgtypes::MsgType msgType, Object* object) {
    const auto found = callbacks_.find(msgType);
    if (found != callbacks_.end()) found->second.template Remove<Method>(object);
  }

  void Publish(NetworkMessage message);
  void ClearQueue() { messageQueue_.clear(); }

 private:
  std::optional<NetworkMessage> TakeOldest(msgtypes::MsgType msgType);

  bool isQueueing_;
  std::unordered_map<msgtypes::MsgType, Event<const NetworkMessage&>> callbacks_;
  std::unordered_map<msgtypes::MsgType, std::deque<NetworkMessage>> messageQueue_;
};

}  // namespace game
