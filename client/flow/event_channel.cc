/*
 * Delivers events to their subscribers at once. The lookup uses `find`, so sending a name that
 * nobody subscribed to adds no entry, and null data throws before anyone is told.
 */
#include "client/flow/event_channel.h"

#include <stdexcept>
#include <utility>

namespace game {

void EventChannel::SendEvent(std::string eventName, std::initializer_list<DataChannelEntry> entries) {
  SendEvent(std::move(eventName), std::make_shared<DataChannel>(entries));
}

void EventChannel::SendEvent(std::string eventName, EventData eventData) {
  if (!eventData) throw std::invalid_argument("[EventChannel] No data was given for the event " + eventName);
  if (const auto named = callbacks_.find(eventName); named != callbacks_.end()) named->second.Raise(eventData);
  EventFired.Raise(eventName, eventData);
}

}  // namespace game
