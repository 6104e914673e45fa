// What a component of a screen can derive from to take part in the flow. The `FlowSceneObject` on the screen's root
// finds them, also on inactive objects.
#pragma once

#include <initializer_list>
#include <memory>
#include <string>
#include <utility>

#include "client/flow/data_channel.h"
#include "client/flow/event_channel.h"

namespace game {

/// Gets the event channel of the screen's layer.
class IEventSender {
 public:
  virtual void RegisterEventChannel(std::shared_ptr<EventChannel> eventChannel) {
    eventChannel_ = std::move(eventChannel);
  }

 protected:
  ~IEventSender() = default;

  /// Throws if it has no channel, as when it was added to the screen later and nobody gave it one.
  void SendEvent(std::string eventName, std::initializer_list<DataChannelEntry> entries = {}) const;
  void SendEvent(std::string eventName, EventData eventData) const;

  std::shared_ptr<EventChannel> eventChannel_;
};

/// Gets the data channel of the screen's layer, after all parts have their event channel.
class IDataInteractor {
 public:
  virtual void RegisterDataChannel(std::shared_ptr<DataChannel> dataChannel) { dataChannel_ = std::move(dataChannel); }

 protected:
  ~IDataInteractor() = default;

  /// Empty as long as there is no channel, or no such entry in it.
  template <class T>
  T FindData(const DataKey<T>& key) const {
    return dataChannel_ ? dataChannel_->Get(key) : T{};
  }

  std::shared_ptr<DataChannel> dataChannel_;
};

/// Hears each activation of the screen's node.
class IInputReceiver {
 public:
  virtual void ReceiveInput(const std::string& inputEvent, const EventData& eventData) = 0;

 protected:
  ~IInputReceiver() = default;
};

/// Is called in every frame. The screen is active while no other layer lies above its own.
class IUpdatable {
 public:
  virtual void FlowUpdate(bool active) = 0;

 protected:
  ~IUpdatable() = default;
};

/// Hears when the screen becomes active or inactive.
class IInteractivityObserver {
 public:
  virtual void BecameInteractive() {}
  virtual void BecameNonInteractive() {}

  bool IsInteractive = false;

 protected:
  ~IInteractivityObserver() = default;
};

/// On a screen's root: takes over the removal of the screen, to play a closing transition first.
class IUIGraphicsDestructor {
 public:
  /// Destroys the object when the transition is over.
  virtual void DestroyAfterTransition() = 0;

 protected:
  ~IUIGraphicsDestructor() = default;
};

}  // namespace game
