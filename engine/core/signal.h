#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/guard.h"
#include "engine/core/object.h"

namespace game {

/// An event of the client. Every subscription names its owner and ends with it, so either side may die first.
///
/// Handlers are called at once, in the order of subscribing. A raise uses the handlers as they were when it began, but
/// skips those whose owner has died meanwhile.
template <class... Args>
class Signal {
 public:
  Signal() = default;
  Signal(const Signal&) = delete;
  Signal& operator=(const Signal&) = delete;

  /// `wallet.Changed.Subscribe<&MenuBar::OnWalletChanged>(this)`
  template <auto Method, class Owner>
  void Subscribe(Owner* owner) {
    Writable().push_back({owner, &methodId_<Method>, [owner](Args... args) { (owner->*Method)(args...); }});
  }
  /// The handler should capture only its owner, values and `Ref`s.
  void Subscribe(Object* owner, std::function<void(Args...)> handler) {
    Writable().push_back({owner, nullptr, std::move(handler)});
  }

  /// Ends the owner's last subscription of that method, if it has one.
  template <auto Method>
  void Unsubscribe(const Object* owner) {
    if (!handlers_) return;
    Handlers& handlers = Writable();
    const auto last = std::find_if(handlers.rbegin(), handlers.rend(), [&](const Handler& handler) {
      return handler.Owner.Target() == owner && handler.MethodId == &methodId_<Method>;
    });
    if (last != handlers.rend()) handlers.erase(std::next(last).base());
  }
  /// Ends all of the owner's subscriptions.
  void UnsubscribeAll(const Object* owner) {
    if (handlers_) std::erase_if(Writable(), [&](const Handler& handler) { return handler.Owner.Target() == owner; });
  }
  void Clear() { handlers_.reset(); }

  bool HasSubscribers() const { return handlers_ && !std::ranges::all_of(*handlers_, IsOrphan); }

  /// An exception from a handler ends the raise and reaches the caller.
  void Raise(Args... args) {
    ForEachHandler([&](const Handler& handler) { handler.Call(args...); });
  }
  /// Logs an exception from a handler, and goes on with the next. For the engine, which has no caller to tell.
  void RaiseGuarded(std::string_view name, Args... args) {
    ForEachHandler([&](const Handler& handler) { Guard(handler.Owner.Get(), name, [&] { handler.Call(args...); }); });
  }

 private:
  struct Handler {
    Ref<Object> Owner;
    const char* MethodId;  // null for a lambda
    std::function<void(Args...)> Call;
  };
  using Handlers = std::vector<Handler>;

  /// Only its address is used: each method has its own.
  template <auto Method>
  static inline char methodId_;

  static bool IsOrphan(const Handler& handler) { return !handler.Owner; }

  /// Copies the list if a raise is using it.
  Handlers& Writable() {
    if (handlers_.use_count() != 1) {
      handlers_ = handlers_ ? std::make_shared<Handlers>(*handlers_) : std::make_shared<Handlers>();
    }
    // A signal that is rarely raised would otherwise collect dead subscribers without end.
    if (handlers_->size() == handlers_->capacity()) std::erase_if(*handlers_, IsOrphan);
    return *handlers_;
  }

  template <class Visitor>
  void ForEachHandler(const Visitor& visit) {
    if (!handlers_) return;
    if (handlers_.use_count() == 1) std::erase_if(*handlers_, IsOrphan);
    const std::shared_ptr<const Handlers> snapshot = handlers_;  // a handler may destroy the signal
    for (const Handler& handler : *snapshot) {
      if (handler.Owner) visit(handler);
    }
  }

  std::shared_ptr<Handlers> handlers_;
};

}  // namespace game
