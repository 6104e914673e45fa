#pragma once

#include <functional>
#include <initializer_list>
#include <map>
#include <string>

#include "client/flow/data_channel.h"
#include "engine/core/signal.h"

namespace game {

/// Carries the named events of one layer. They are delivered at once, so **sending may dispose the sender**: its node
/// can be replaced, or its layer closed, before the call returns.
class EventChannel {
 public:
  /// `SendEvent("InspectUnit", {{UNIT, unit}})`
  void SendEvent(std::string eventName, std::initializer_list<DataChannelEntry> entries = {});
  /// Tells the subscribers of that name, and then raises `EventFired`. An exception reaches the sender.
  void SendEvent(std::string eventName, EventData eventData);

  /// `Subscribe<&Shop::OnBuy>("Buy", this)`, where `OnBuy` takes a `const EventData&`.
  template <auto Method, class Owner>
  void Subscribe(const std::string& eventName, Owner* owner) {
    callbacks_[eventName].Subscribe<Method>(owner);
  }
  void Subscribe(const std::string& eventName, Object* owner, std::function<void(const EventData&)> callback) {
    callbacks_[eventName].Subscribe(owner, std::move(callback));
  }
  template <auto Method>
  void Unsubscribe(const std::string& eventName, const Object* owner) {
    callbacks_[eventName].Unsubscribe<Method>(owner);
  }

  Signal<const std::string&, const EventData&> EventFired;

 private:
  std::map<std::string, Signal<const EventData&>> callbacks_;
};

}  // namespace game
