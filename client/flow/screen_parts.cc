/*
 * Lets a part of a screen send events into the channel it was given.
 */
#include "client/flow/screen_parts.h"

#include <stdexcept>

namespace game {

void IEventSender::SendEvent(std::string eventName, std::initializer_list<DataChannelEntry> entries) const {
  // Without entries the receiver still gets a data channel, an empty one, rather than null.
  SendEvent(std::move(eventName), std::make_shared<DataChannel>(entries));
}

void IEventSender::SendEvent(std::string eventName, EventData eventData) const {
  const std::shared_ptr<EventChannel> channel = eventChannel_;  // a receiver may register another one
  if (!channel) throw std::logic_error("[IEventSender] No event channel was registered to send " + eventName);
  channel->SendEvent(std::move(eventName), std::move(eventData));
}

}  // namespace game
