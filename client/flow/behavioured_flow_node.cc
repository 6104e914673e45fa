#include "client/flow/behavioured_flow_node.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "client/flow/flow_behaviours.h"
#include "client/flow/flow_layer.h"
#include "client/platform/analytics.h"
#include "engine/app/services.h"

namespace game {

void BehaviouredFlowNode::ReadBehaviours(
    const google::protobuf::RepeatedPtrField<google::protobuf::Any>& packedBehaviours) {
  for (const google::protobuf::Any& packed : packedBehaviours) {
    Owned<FlowBehaviour> behaviour = Services::Get<FlowBehaviourFactory>().Create(packed);
    if (!behaviour) continue;
    behaviour->eventChannel_ = Layer().GetEventChannel();
    behaviour->dataChannel_ = Layer().GetDataChannel();
    behaviour->layer_ = &Layer();
    behaviours_.push_back(std::move(behaviour));
  }
  std::ranges::stable_sort(behaviours_, std::greater(), &FlowBehaviour::Priority);
}

bool BehaviouredFlowNode::SkipHistory() const {
  return IsAdditiveNode() || std::ranges::any_of(behaviours_, &FlowBehaviour::SkipNodeFlowHistory);
}

std::vector<std::string> BehaviouredFlowNode::AdditiveNodeIds() const {
  std::vector<std::string> ids;
  for (const Owned<FlowBehaviour>& behaviour : behaviours_) {
    for (std::string& id : behaviour->AdditiveNodeIds()) ids.push_back(std::move(id));
  }
  return ids;
}

void BehaviouredFlowNode::Activate(const std::string& input, const EventData& eventData) {
  if (!IsAdditiveNode()) {
    Analytics::SetKeyValue("FlowNode", Name());
    Analytics::Log("[BehaviouredFlowNode] CurrentNode - " + Name());
    Analytics::ViewContent(Name());
  }
  for (size_t i = 0; i < behaviours_.size(); ++i) {
    FlowBehaviour& behaviour = *behaviours_[i];
    // Counted before the call, because a behaviour may activate its own node again.
    if (i == initializedCount_) {
      ++initializedCount_;
      behaviour.Initialize();
    }
    if (behaviour.IsAlive()) behaviour.ReceiveInput(input, eventData);
  }
}

void BehaviouredFlowNode::Update(bool active) {
  for (size_t i = 0; i < std::min(behaviours_.size(), initializedCount_); ++i) behaviours_[i]->Update(active);
}

void BehaviouredFlowNode::Deactivate() {
  for (size_t i = 0; i < behaviours_.size(); ++i) behaviours_[i]->Deactivate();
}

void BehaviouredFlowNode::Dispose() {
  for (const Owned<FlowBehaviour>& behaviour : std::exchange(behaviours_, {})) behaviour->Dispose();
}

}  // namespace game
