#pragma once

#include <algorithm>
#include <vector>

namespace game {

/// Calls its handlers synchronously, in the order in which they were added. A raise goes through the handlers as they
/// were when it began: one removed meanwhile is still called, one added meanwhile isn't.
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
    Writable()->push_back({object, &Call<Method, Object>});
  }

  /// Removes what was added with the same object and function; of equal handlers the last.
  template <auto Method, class Object>
  void Remove(Object* object) {
    if (!list_) return;
    const Handler handler{object, &Call<Method, Object>};
    const auto found = std::find(list_->handlers.rbegin(), list_->handlers.rend(), handler);
    if (found == list_->handlers.rend()) return;
    const auto index = list_->handlers.rend() - found - 1;
    std::vector<Handler>* handlers = Writable();
    handlers->erase(handlers->begin() + index);
  }

  void Clear() {
    if (list_) Abandon();
    list_ = nullptr;
  }

  void Raise(Args... args) const {
    if (!list_) return;
    const Running running(list_);
    for (const Handler& handler : running.list->handlers) handler.call(handler.object, args...);
  }

 private:
  struct Handler {
    void* object;
    void (*call)(void* object, Args... args);
    bool operator==(const Handler&) const = default;
  };

  // A raise shares the list with the event. Whoever changes the event meanwhile leaves the list to the raise and goes
  // on with a copy, so that raising costs no allocation, and the event itself may end during its raise.
  struct List {
    std::vector<Handler> handlers;
    int raises = 0;
    bool isAbandoned = false;
  };
  struct Running {
    explicit Running(List* shared) : list(shared) { ++list->raises; }
    Running(const Running&) = delete;
    Running& operator=(const Running&) = delete;
    ~Running() {
      if (--list->raises == 0 && list->isAbandoned) delete list;
    }
    List* list;
  };

  template <auto Method, class Object>
  static void Call(void* object, Args... args) {
    (static_cast<Object*>(object)->*Method)(args...);
  }

  std::vector<Handler>* Writable() {
    if (!list_) {
      list_ = new List;
    } else if (list_->raises > 0) {
      List* copy = new List{list_->handlers};
      Abandon();
      list_ = copy;
    }
    return &list_->handlers;
  }

  void Abandon() {
    if (list_->raises > 0) {
      list_->isAbandoned = true;
    } else {
      delete list_;
    }
  }

  List* list_ = nullptr;
};

}  // namespace game
