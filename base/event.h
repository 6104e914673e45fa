#pragma once

#include <algorithm>
#include <vector>

namespace game {

/// Calls its handlers synchronously, in the order in which they were added. Raise uses the handlers that were
/// subscribed when it began: one removed during the call is still called, one added during the call isn't.
template <class... Args>
class Event {
 public:
  Event() = default;
  Event(const Event&) = delete;
  Event& operator=(const Event&) = delete;
  ~Event() { Clear(); }

  /// A handler is a member function of an object: `Changed.Add<&Wall::OnMoved>(this)`.
  template <auto Method, class Object>
  void Add(Object* object) {
    if (!list_) list_ = new List;
    list_->handlers.push_back({object, &Call<Method, Object>});
  }

  /// Removes the handler with this object and method. If it was added more than once, removes the last one.
  template <auto Method, class Object>
  void Remove(Object* object) {
    if (!list_) return;
    auto& handlers = list_->handlers;
    const Handler wanted{object, &Call<Method, Object>};
    const auto found = std::find(handlers.rbegin(), handlers.rend(), wanted);
    if (found == handlers.rend()) return;
    if (list_->raises == 0) {
      handlers.erase(std::next(found).base());
    } else {
      found->removal = ++list_->removals;
    }
  }

  void Clear() {
    if (!list_) return;
    if (list_->raises > 0) {
      list_->isAbandoned = true;
    } else {
      delete list_;
    }
    list_ = nullptr;
  }

  bool IsEmpty() const { return !list_ || list_->handlers.size() == static_cast<size_t>(list_->removals); }

  void Raise(Args... args) const {
    if (!list_) return;
    const Running running(list_);
    for (size_t i = 0; i < running.count; ++i) {
      const Handler handler = running.list->handlers[i];
      if (handler.removal == 0 || handler.removal > running.removals) handler.call(handler.object, args...);
    }
  }

 private:
  struct Handler {
    void* object;
    void (*call)(void* object, Args... args);
    int removal = 0;  // 0 while subscribed; otherwise the value of List::removals when it was removed
    bool operator==(const Handler&) const = default;
  };

  // The list outlives its event if the event is destroyed or cleared during a Raise. Handlers removed during a Raise
  // are only marked, and erased when the outermost Raise returns. This avoids copying the list, which would be slow:
  // thousands of entities leave a long match, and each unsubscribes while the scene is raising an event.
  struct List {
    std::vector<Handler> handlers;
    int raises = 0;
    int removals = 0;  // handlers marked as removed but not erased yet
    bool isAbandoned = false;
  };
  struct Running {
    explicit Running(List* shared) : list(shared), count(list->handlers.size()), removals(list->removals) {
      ++list->raises;
    }
    Running(const Running&) = delete;
    Running& operator=(const Running&) = delete;
    ~Running() {
      if (--list->raises > 0) return;
      if (list->isAbandoned) {
        delete list;
      } else if (list->removals > 0) {
        std::erase_if(list->handlers, [](const Handler& handler) { return handler.removal > 0; });
        list->removals = 0;
      }
    }
    List* list;
    size_t count;  // number of handlers when the Raise began
    int removals;
  };

  template <auto Method, class Object>
  static void Call(void* object, Args... args) {
    (static_cast<Object*>(object)->*Method)(args...);
  }

  List* list_ = nullptr;
};

}  // namespace game
