#pragma once

#include <initializer_list>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "client/flow/data_channel.h"
#include "client/flow/event_channel.h"
#include "engine/core/object.h"

namespace game {

class FlowLayer;

/// One thing that a node of the flow does: show a screen, wait for the login, choose a way. Each activation of a node
/// that wasn't active makes new behaviours, and they are destroyed with it, so their subscriptions end by themselves.
class FlowBehaviour : public Object {
 public:
  /// Higher ones run first in their node.
  virtual int Priority() const { return 0; }
  /// Whether going back passes over its node.
  virtual bool SkipNodeFlowHistory() const { return false; }
  /// The additive nodes that stay active beside its node.
  virtual std::vector<std::string> AdditiveNodeIds() const { return {}; }

  /// Once, before the first input.
  virtual void Initialize() {}
  /// At each activation of its node.
  virtual void ReceiveInput(const std::string& /*inputEvent*/, const EventData& /*eventData*/) {}
  /// In every frame. It is active while no other layer lies above its own.
  virtual void Update(bool /*active*/) {}
  /// When another node replaces its own. Not when the whole layer ends.
  virtual void Deactivate() {}
  /// Last, in either case. `Initialize` hasn't run if an earlier behaviour of the node sent the flow elsewhere.
  /// Services may be gone by now: reach them with `Services::Find`.
  virtual void Dispose() {}

 protected:
  /// This behaviour may be disposed before the call returns; `IsAlive` tells.
  void SendEvent(std::string eventName, std::initializer_list<DataChannelEntry> entries = {}) const {
    eventChannel_->SendEvent(std::move(eventName), entries);
  }
  void SendEvent(std::string eventName, EventData eventData) const {
    eventChannel_->SendEvent(std::move(eventName), std::move(eventData));
  }

  // Those of its node. They are set before any of the calls above.
  std::shared_ptr<EventChannel> eventChannel_;
  std::shared_ptr<DataChannel> dataChannel_;
  Ref<FlowLayer> layer_;

 private:
  friend class BehaviouredFlowNode;
};

/// A behaviour with its settings: a message of the same name, without a package, in schemas/client/flow/.
///
///     class HardwareBackButtonFlowBehaviour final : public FlowBehaviourOf<::HardwareBackButtonFlowBehaviour> {
template <class Message, class Base = FlowBehaviour>
class FlowBehaviourOf : public Base {
 public:
  using Settings = Message;

 protected:
  Settings settings_;

 private:
  friend class FlowBehaviours;
};

}  // namespace game
