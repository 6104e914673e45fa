#pragma once

#include "base/event.h"
#include "engine/core/signal.h"

namespace game {

/// Raises a `Signal` for an `Event`. An `Event` holds plain pointers to its subscribers, so objects that can be
/// destroyed subscribe to its relay instead. Declare the relay right after the event, so that it is freed first.
/// The event must be raised on the `App`'s thread.
template <class... Args>
class Relay : public Signal<Args...> {
 public:
  explicit Relay(Event<Args...>& event) : event_(event) { event_.template Add<&Relay::Forward>(this); }
  ~Relay() { event_.template Remove<&Relay::Forward>(this); }

 private:
  void Forward(Args... args) { this->Raise(args...); }

  Event<Args...>& event_;
};

}  // namespace game
