/*
 * Converts a layer between its stored form, in which the nodes are packed messages, and a map of
 * unpacked nodes by ID. The constructor unpacks, lookups read the map, and tools change it with
 * AddNode and RemoveNode until WriteNodes packs it again. The constructor and AddNode both check
 * the kind, so the map holds nothing but flow nodes.
 */
#include "client/flow/layer_definition.h"

#include <stdexcept>
#include <utility>

#include "simulation/entities/any_utils.h"

namespace game {
namespace {

// Comparing pointers is enough, since a generated message type has a single descriptor in the
// process.
bool IsNodeKind(const google::protobuf::Descriptor* kind) {
  return kind == ::MainNode::descriptor() || kind == ::StateNode::descriptor() ||
         kind == ::AdditiveNode::descriptor() || kind == ::PushLayerNode::descriptor() ||
         kind == ::BackNode::descriptor() || kind == ::CloseNode::descriptor();
}

}  // namespace

// The result points into the given flow, which must outlive it.
const ::FlowLayerDefinition& GetLayer(const ::FlowDefinition& flow, const std::string& layerId) {
  const auto layer = flow.layers().find(layerId);
  if (layer == flow.layers().end()) throw std::invalid_argument("[FlowDefinition] No layer found with id: " + layerId);
  return layer->second;
}

FlowLayerDefinition::FlowLayerDefinition(const ::FlowLayerDefinition& stored)
    : name_(stored.name()), startNodeId_(stored.startnodeid()) {
  for (const auto& [id, packed] : stored.serializednodes()) {
    // Another known kind is skipped without an error, and so is also missing from what WriteNodes
    // returns.
    if (IsNodeKind(AnyUtils::GetType(packed))) nodes_[id] = AnyUtils::Get(packed);
  }
}

std::shared_ptr<const FlowLayerDefinition::Node> FlowLayerDefinition::GetNodeTemplate(std::string_view nodeId) const {
  const auto node = nodes_.find(nodeId);
  return node == nodes_.end() ? nullptr : node->second;
}

// Follows the order of the node IDs. An event that two close nodes list appears twice.
std::vector<std::string> FlowLayerDefinition::Outputs() const {
  std::vector<std::string> outputs;
  for (const auto& entry : nodes_) {
    if (const auto* close = dynamic_cast<const ::CloseNode*>(entry.second.get())) {
      outputs.insert(outputs.end(), close->outputevents().begin(), close->outputevents().end());
    }
  }
  return outputs;
}

FlowLayerDefinition FlowLayerDefinition::Create(std::string name, std::string startNodeId) {
  ::FlowLayerDefinition stored;
  stored.set_name(std::move(name));
  stored.set_startnodeid(std::move(startNodeId));
  // The stored layer has no nodes yet, so this only takes over the name and the start ID, under
  // which the main node is then added.
  FlowLayerDefinition layer(stored);
  layer.AddNode<::MainNode>(layer.startNodeId_);
  return layer;
}

FlowLayerDefinition::Node& FlowLayerDefinition::AddNode(const google::protobuf::Descriptor& kind,
                                                        const std::string& nodeId) {
  if (!IsNodeKind(&kind)) throw std::invalid_argument("[FlowLayer] Type doesn't implement IFlowNode");
  if (nodes_.contains(nodeId)) {
    throw std::invalid_argument("[FlowLayer] Error creating instance of type: " + kind.name());
  }
  // The prototype is the shared default instance of its kind and must not be changed; New makes an
  // empty message of the same type, which the map then owns. The returned reference stays good
  // while other nodes are added, until this one is removed.
  const Node* prototype = google::protobuf::MessageFactory::generated_factory()->GetPrototype(&kind);
  return *nodes_.emplace(nodeId, prototype->New()).first->second;
}

void FlowLayerDefinition::RemoveNode(const std::string& nodeId) {
  if (nodes_.erase(nodeId) == 0) throw std::invalid_argument("[FlowLayer] No node in layer with id: " + nodeId);
}

::FlowLayerDefinition FlowLayerDefinition::WriteNodes() const {
  ::FlowLayerDefinition stored;
  stored.set_name(name_);
  stored.set_startnodeid(startNodeId_);
  for (const auto& [id, node] : nodes_) (*stored.mutable_serializednodes())[id] = AnyUtils::Create(*node);
  return stored;
}

}  // namespace game
