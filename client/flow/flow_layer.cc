/*
 * Runs one graph of nodes: an event fired on the layer's channel is matched to an output of an
 * active node, and the target of that output is activated with the event's data. The list of
 * active nodes, the history of ids and the closed flag are shared by these steps. A node can send
 * events while it starts or ends, so the calls nest, and loops over the nodes work on a copy or
 * check their place again. Closing only records the result and raises `Closed`; the nodes are
 * ended by `Dispose`.
 */
#include "client/flow/flow_layer.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "base/log.h"
#include "client/flow/flow_runtime.h"
#include "client/flow/layer_definition.h"
#include "client/flow/node_kinds.h"

namespace game {
namespace {

// Accepts null, as `Back` and `Close` build their messages from data that hasn't been checked.
std::string ListEntries(const EventData& data) {
  return data ? fmt::to_string(fmt::join(data->Entries(), ",")) : "null";
}

const char* TrueOrFalse(bool value) { return value ? "True" : "False"; }

}  // namespace

FlowLayer::FlowLayer(std::shared_ptr<const FlowLayerDefinition> definition, FlowRuntime* runtime,
                     std::shared_ptr<DataChannel> dataChannel)
    : definition_(std::move(definition)), runtime_(runtime), dataChannel_(std::move(dataChannel)) {
  eventChannel_->EventFired.Subscribe<&FlowLayer::OnEventFired>(this);
}

const std::string& FlowLayer::Name() const { return definition_->Name(); }

FlowRuntime& FlowLayer::Runtime() const { return *runtime_; }

FlowNode* FlowLayer::FindNode(std::string_view nodeId) const {
  const auto node = std::ranges::find(activeNodes_, nodeId, &FlowNode::UID);
  return node == activeNodes_.end() ? nullptr : node->get();
}

void FlowLayer::Activate(const std::string& inputEvent) {
  ActivateNode(definition_->StartNodeID(), inputEvent, dataChannel_);
}

void FlowLayer::Restart(const EventData& eventData, const std::string& inputEvent) {
  dataChannel_->Merge(*eventData);
  // The start node is given only the new data; the merged values are reached through the layer's
  // data channel.
  ActivateNode(definition_->StartNodeID(), inputEvent, eventData);
}

void FlowLayer::ActivateNode(const std::string& nodeId, const std::string& inputEvent, const EventData& eventData,
                             bool skipHistory) {
  if (isClosed_) {
    throw std::logic_error(fmt::format(
        "[FlowLayer] ActivateNode Layer has been closed, layerName: {} nodeID {} inputEvent: {} skipHistory: {}",
        Name(), nodeId, inputEvent, TrueOrFalse(skipHistory)));
  }
  if (!eventData) throw std::invalid_argument("[FlowLayer] No event data was given for the node " + nodeId);
  // A node that is already active is used again and gets another `Activate`, with no new instance.
  FlowNode* node = FindNode(nodeId);
  if (!node) node = AddNode(nodeId);

  // Popping has to come before the push below: with the history [A, B] and a move to C, the result
  // is [A, C], and `Back` then returns to A. The flag is unset so that passing the same data on
  // doesn't pop a second time.
  if (eventData->Get(POP_CURRENT) && !history_.empty()) {
    history_.pop_back();
    eventData->Unset(POP_CURRENT);
  }
  // The new node is already on the list here, so an event sent by an ending node can follow one of
  // its outputs before it has been activated.
  if (!node->IsAdditiveNode()) DeactivateNodesReplacedBy(*node);
  if (!node->IsAlive()) return;  // one of them sent the flow elsewhere as it ended
  // Only the last entry is compared, so an id may occur more than once: going from A to B and on
  // to A gives [A, B, A].
  const bool isCurrent = !history_.empty() && history_.back() == nodeId;
  if (!skipHistory && !isCurrent && !node->SkipHistory()) history_.push_back(nodeId);
  node->Activate(inputEvent, eventData);
}

FlowNode* FlowLayer::AddNode(const std::string& nodeId) {
  std::shared_ptr<const google::protobuf::Message> nodeTemplate = definition_->GetNodeTemplate(nodeId);
  if (!nodeTemplate) throw std::invalid_argument("[FlowLayer] No node in layer with id: " + nodeId);
  Owned<FlowNode> node = CreateFlowNode({nodeId, this, std::move(nodeTemplate)});
  return activeNodes_.emplace_back(std::move(node)).get();
}

void FlowLayer::DeactivateNodesReplacedBy(const FlowNode& node) {
  const std::vector<std::string> kept = node.AdditiveNodeIds();
  std::vector<const FlowNode*> replaced;
  for (const Owned<FlowNode>& other : activeNodes_) {
    if (other.get() == &node || other->IsPersistentNode() || std::ranges::count(kept, other->UID()) > 0) continue;
    // Inserting at the front makes the newest node end first. The nodes are collected before any
    // of them ends, because ending one can change `activeNodes_`.
    replaced.insert(replaced.begin(), other.get());
  }
  for (const FlowNode* other : replaced) {
    if (node.IsAlive()) DeactivateNode(other);
  }
}

void FlowLayer::DeactivateNode(const FlowNode* node) {
  // `TakeNode` only compares the pointer and never follows it, so a node that a nested call has
  // already ended is passed over. `taken` then keeps the node alive through both calls.
  if (const Owned<FlowNode> taken = TakeNode(node)) {
    taken->Deactivate();
    taken->Dispose();
  }
}

Owned<FlowNode> FlowLayer::TakeNode(const FlowNode* node) {
  const auto place = std::ranges::find(activeNodes_, node, &Owned<FlowNode>::get);
  if (place == activeNodes_.end()) return nullptr;
  Owned<FlowNode> taken = std::move(*place);
  activeNodes_.erase(place);
  return taken;
}

void FlowLayer::Back(const std::string& backEvent, const EventData& eventData) {
  if (isClosed_) {
    throw std::logic_error(
        fmt::format("[FlowLayer] Back Layer has been closed, layerName: {} backEvent: {} eventdata: {}", Name(),
                    backEvent, ListEntries(eventData)));
  }
  if (history_.size() < 2) return;
  history_.pop_back();
  // After the pop the previous id is already last, so it must not be pushed again. It is copied
  // because the activation can change `history_`, and the reference into it would not survive
  // that.
  ActivateNode(std::string(history_.back()), backEvent, eventData, true);
}

void FlowLayer::Close(const std::string& closeEvent, const EventData& eventData) {
  if (isClosed_) {
    throw std::logic_error(
        fmt::format("[FlowLayer] Close Layer has been closed, layerName: {} closeEvent: {} eventdata: {}", Name(),
                    closeEvent, ListEntries(eventData)));
  }
  // The flag and the results are set before the signal, so that its subscribers can read them. The
  // raise comes last because the runtime drops the layer from within it.
  isClosed_ = true;
  closeEvent_ = closeEvent;
  closeData_ = eventData;
  Closed.Raise(closeEvent_, closeData_);
}

void FlowLayer::Update(bool active) {
  if (isClosed_) {
    throw std::logic_error(
        fmt::format("[FlowLayer] Update Layer has been closed, layerName: {} active: {}", Name(), TrueOrFalse(active)));
  }
  isActive_ = active;
  // Goes by index from the newest node, as an update can change the list. If three nodes shrink to
  // one during the first call, index 1 is skipped and index 0 still gets its update.
  for (size_t i = activeNodes_.size(); i-- > 0;) {
    if (i < activeNodes_.size()) activeNodes_[i]->Update(active);
  }
}

void FlowLayer::Dispose() {
  // Has to be set before the loop: a node that sends an event as it ends could otherwise add
  // another node to the list that is being emptied.
  isDisposed_ = true;
  while (!activeNodes_.empty()) TakeNode(activeNodes_.back().get())->Dispose();
}

void FlowLayer::OnEventFired(const std::string& eventName, const EventData& eventData) {
  if (isClosed_) {
    Log::Info("[FlowLayer] OnEventFired Layer has been closed, layerName: {} eventName: {} eventdata: {}", Name(),
              eventName, ListEntries(eventData));
    return;
  }
  if (isDisposed_) return;  // events sent during disposal must not start new nodes
  if (const ::NodeConnection* output = FindConnection(eventName)) {
    ActivateNode(output->nodeid(), output->input(), eventData);
  }
}

const ::NodeConnection* FlowLayer::FindConnection(const std::string& eventName) const {
  // Newest first, so that the current node can override an output of the main node. Additive nodes are asked last.
  for (const bool isAdditive : {false, true}) {
    for (auto node = activeNodes_.rbegin(); node != activeNodes_.rend(); ++node) {
      if ((*node)->IsAdditiveNode() != isAdditive) continue;
      if (const ::NodeConnection* output = (*node)->GetConnection(eventName)) return output;
    }
  }
  return nullptr;
}

}  // namespace game
