#include "client/connection/message_signals.h"

#include <utility>

namespace game {

void MessageSignals::Listen(msgtypes::MsgType kind, bool ignoreQueue) {
  KindRelay& relay = relays_[kind];
  if (!std::exchange(relay.IsListening, true)) channel_.Subscribe<&KindRelay::Forward>(kind, &relay, ignoreQueue);
}

void MessageSignals::UnsubscribeAll(const Object* owner) {
  for (auto& [kind, relay] : relays_) relay.Arrived.UnsubscribeAll(owner);
}

void MessageSignals::Publish(NetworkMessage message) {
  // Once all subscribers are gone, the channel must queue again.
  KindRelay& relay = relays_[message.msgType];
  if (!relay.Arrived.HasSubscribers() && std::exchange(relay.IsListening, false)) {
    channel_.Unsubscribe<&KindRelay::Forward>(message.msgType, &relay);
  }
  channel_.Publish(std::move(message));
}

void MessageSignals::KindRelay::Forward(const NetworkMessage& message) {
  Arrived.RaiseGuarded(msgtypes::MsgType_Name(message.msgType), IncomingMessage(message));
}

}  // namespace game
