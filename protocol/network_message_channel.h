#pragma once

#include <deque>
#include <optional>
#include <unordered_map>

#include "base/event.h"
#include "protocol/network_message.h"

namespace game {

/// Hands what a connection receives to those who wait for it, by kind. With a queue it keeps messages until somebody
/// does.
class NetworkMessageChannel {
 public:
  explicit NetworkMessageChannel(bool enableQueue) : isQueueing_(enableQueue) {}

  /// The method gets all messages of the kind, at once those that are kept. `ignoreQueue` drops those instead.
  /// Whoever unsubscribes while messages are handed out may still get one, and has to live until that is over.
  /// `channel.Subscribe<&Store::OnOffer>(msgtypes::UnitOffer, this)`
  template <auto Method, class Object>
  void Subscribe(msgtypes::MsgType msgType, Object* object, bool ignoreQueue = false) {
    callbacks_[msgType].template Add<Method>(object);
    if (ignoreQueue) messageQueue_.erase(msgType);
    // Whoever hears of a message may change everything here.
    while (const std::optional<NetworkMessage> message = TakeOldest(msgType)) (object->*Method)(*message);
  }

  /// Ends the last subscription of that method.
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
