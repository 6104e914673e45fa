#include "protocol/network_message_channel.h"

#include "protocol/message_kinds.h"

namespace game {

void NetworkMessageChannel::Publish(NetworkMessage message) {
  const auto callbacks = callbacks_.find(message.msgType);
  if (callbacks != callbacks_.end() && !callbacks->second.IsEmpty()) {
    callbacks->second.Raise(message);
    return;
  }
  // Queue only the kinds that get a subscriber; others would pile up until the connection ends.
  const MessageKind* kind = GetMessageKind(message.msgType);
  if (isQueueing_ && kind && kind->IsAwaited) messageQueue_[message.msgType].push_back(std::move(message));
}

std::optional<NetworkMessage> NetworkMessageChannel::TakeOldest(msgtypes::MsgType msgType) {
  const auto queue = messageQueue_.find(msgType);
  if (queue == messageQueue_.end()) return std::nullopt;
  NetworkMessage oldest = std::move(queue->second.front());
  queue->second.pop_front();
  if (queue->second.empty()) messageQueue_.erase(queue);
  return oldest;
}

}  // namespace game
