#pragma once

#include <string>
#include <type_traits>

#include "client/flow/flow_behaviour.h"
#include "schemas/client/flow/basic_behaviours.pb.h"

namespace game {

/// Sends "Reroute" at once, with the data that came. Its node stays out of the history.
class RerouteFlowBehaviour final : public FlowBehaviourOf<::RerouteFlowBehaviour> {
 public:
  static constexpr char EVENT_NAME[] = "Reroute";

  bool SkipNodeFlowHistory() const override { return true; }
  void ReceiveInput(const std::string&, const EventData& eventData) override { SendEvent(EVENT_NAME, eventData); }
};

/// Does nothing. It lists, for those who read the flow, events that its node's screens may send.
class AdditionalOutputsFlowBehaviour final : public FlowBehaviourOf<::AdditionalOutputsFlowBehaviour> {};

/// Writes a value into the layer's data channel, before the node's other behaviours start.
template <class Message>
class SetDataChannelValueBehaviour : public FlowBehaviourOf<Message> {
 public:
  int Priority() const override { return 1; }

  void Initialize() override {
    const Message& settings = this->settings_;
    this->dataChannel_->Set(DataKey<std::decay_t<decltype(settings.value())>>{settings.id()}, settings.value());
  }

  void Dispose() override {
    if (this->settings_.unsetondispose()) this->dataChannel_->Unset(this->settings_.id());
  }
};

///     - SetDataChannelBoolBehaviour: {id: isStory, value: true, unsetOnDispose: true}
class SetDataChannelBoolBehaviour final : public SetDataChannelValueBehaviour<::SetDataChannelBoolBehaviour> {};

}  // namespace game
