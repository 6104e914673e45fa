#pragma once

#include <any>
#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

#include "base/yaml.h"
#include "engine/assets/asset_reader.h"
#include "engine/assets/wired_call.h"
#include "engine/core/signal.h"

namespace game {

/// A signal with at most one argument, to which templates can wire calls: see `AssetReader::ReadCall`. A raise makes
/// those calls first, and then calls the subscribers. A copy has the wired calls, but no subscribers.
template <class... Args>
class WiredEvent : private Signal<Args...> {
  static_assert(sizeof...(Args) <= 1);

 public:
  WiredEvent() = default;
  WiredEvent(const WiredEvent& other) : Signal<Args...>(), calls_(other.calls_) {}
  WiredEvent& operator=(const WiredEvent& other) {
    calls_ = other.calls_;
    return *this;
  }

  using Signal<Args...>::Subscribe;
  using Signal<Args...>::Unsubscribe;
  using Signal<Args...>::UnsubscribeAll;
  /// Ends the subscriptions. The wired calls stay.
  using Signal<Args...>::Clear;

  /// An exception ends the raise and reaches the caller. The event must outlive the raise, as a member of an object
  /// does.
  void Raise(Args... args) {
    if (!calls_.empty()) {
      const std::any argument{args...};
      for (const WiredCall& call : calls_) call.Call(argument);
    }
    Signal<Args...>::Raise(args...);
  }

 private:
  friend struct Codec<WiredEvent>;

  std::vector<WiredCall> calls_;
};

template <class... Args>
struct Codec<WiredEvent<Args...>> {
  static void Read(const YamlNode& node, WiredEvent<Args...>& event, AssetReader& reader) {
    const std::type_info* argument = &typeid(void);
    ((argument = &typeid(Args)), ...);
    for (const YamlNode& call : node.AsList()) {
      reader.Try([&] { event.calls_.push_back(reader.ReadCall(call, *argument)); });
    }
  }
  static void VisitRefs(WiredEvent<Args...>& event, const RefVisitor& visit) {
    for (WiredCall& call : event.calls_) call.VisitRefs(visit);
  }
};

}  // namespace game
